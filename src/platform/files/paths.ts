/**
 * Returns the path without a closing "/". Throws for relative paths and parts like "..", which could lead elsewhere.
 */
export function checkedPath(path: string): string {
  const clean = path.length > 1 ? path.replace(/\/+$/, "") : path;
  const parts = clean.split("/").slice(1);
  if (
    !clean.startsWith("/") ||
    parts.some((part) => part === "" || part === "." || part === ".." || part.includes("\0"))
  ) {
    throw new Error("Not a full path");
  }
  return clean;
}

export function parentOf(path: string): string {
  return path.slice(0, path.lastIndexOf("/"));
}

export function nameOf(path: string): string {
  return path.slice(path.lastIndexOf("/") + 1);
}
