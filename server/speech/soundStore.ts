/** A cache of limited size, which drops the least recently used sounds. */
export class SoundStore {
  /**
   * A Map keeps the order of insertion, so the first key is the least recently used.
   */
  private readonly sounds = new Map<string, Buffer>();
  private bytes = 0;

  constructor(private readonly mostBytes: number) {}

  set(key: string, sound: Buffer): void {
    // Takes the old size off the total and lets the key move to the end.
    this.delete(key);
    this.sounds.set(key, sound);
    this.bytes += sound.length;
    // A sound larger than the limit removes all others and finally itself.
    for (const oldest of this.sounds.keys()) {
      if (this.bytes <= this.mostBytes) break;
      this.delete(oldest);
    }
  }

  get(key: string): Buffer | undefined {
    const sound = this.sounds.get(key);
    if (sound) {
      // Inserting it again marks it as the most recently used.
      this.sounds.delete(key);
      this.sounds.set(key, sound);
    }
    return sound;
  }

  private delete(key: string): void {
    this.bytes -= this.sounds.get(key)?.length ?? 0;
    this.sounds.delete(key);
  }
}
