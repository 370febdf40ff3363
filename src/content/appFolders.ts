/** The app's folders under the documents folder. */
export const AppFolders = { APP: "velmora", SOUNDFILES: "soundfiles", IMAGES: "images" } as const;
