import { useEffect, useState, type ReactNode } from "react";
import { AppFolders } from "#/content/appFolders";
import { files } from "#/platform/files";
import { reportMissingFolders } from "./failureReports";

async function makeFolders() {
  const appFolder = `${files.documentsFolder}/${AppFolders.APP}`;
  const folders = [
    appFolder,
    `${appFolder}/${AppFolders.SOUNDFILES}`,
    `${appFolder}/${AppFolders.IMAGES}`,
  ];
  const areThere = await Promise.all(folders.map((folder) => files.exists(folder)));
  for (const [index, folder] of folders.entries())
    if (!areThere[index]) await files.makeFolder(folder);
}

// Starts at once, to be finished when the saved state has been read.
const folderCheck = makeFolders().catch(reportMissingFolders);

/**
 * Creates the app's folders before the app opens. It opens after a failure as well: most of it needs no files, and the
 * rest creates the folder itself or reports its own error.
 */
export function FolderValidation({ children }: { children: ReactNode }) {
  const [isChecked, setIsChecked] = useState(false);
  useEffect(() => {
    let isMounted = true;
    void folderCheck.then(() => isMounted && setIsChecked(true));
    return () => {
      isMounted = false;
    };
  }, []);
  return isChecked ? children : null;
}
