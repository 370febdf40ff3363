export function findImportCircle(folder: string): string[] | null;
