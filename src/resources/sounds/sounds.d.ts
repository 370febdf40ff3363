declare module "*.mp3" {
  /** What the player takes: an address in the browser, a number on phones. */
  const sound: string | number;
  export default sound;
}
