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

// Begins at once, to be done when the saved state has been read.
const folderCheck = makeFolders().catch(reportMissingFolders);

/**
 * Holds the app back until its folders are there. When they can't be made, everything that needs no
 * files must still work; what does need them makes the folder itself or tells its own failure.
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
