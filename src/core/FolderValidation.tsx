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
  for (const folder of folders) {
    if (!(await files.exists(folder))) await files.makeFolder(folder);
  }
}

/**
 * Holds the app back until its folders are there. When they can't be made, everything that needs no
 * files must still work; what does need them makes the folder itself or tells its own failure.
 */
export function FolderValidation({ children }: { children: ReactNode }) {
  const [isChecked, setIsChecked] = useState(false);
  useEffect(() => {
    let isMounted = true;
    void makeFolders()
      .catch(reportMissingFolders)
      .then(() => isMounted && setIsChecked(true));
    return () => {
      isMounted = false;
    };
  }, []);
  return isChecked ? children : null;
}
