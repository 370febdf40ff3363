import type { ModelArtifact } from "#/offline/catalogue/offlineModel";
import type { Files } from "#/platform/files/types";

/** Compares files with their digests. An unchanged file is read only once. */
export class VerifiedFiles {
  readonly #files: Files;
  /** The stamps of verified files, by digest. */
  readonly #passed = new Map<string, string>();
  /** Running checks, by path. Large files take long, so concurrent calls share a check. */
  readonly #checks = new Map<string, Promise<boolean>>();

  constructor(files: Files) {
    this.#files = files;
  }

  async sizeOf(path: string): Promise<number> {
    return (await this.#files.exists(path)) ? this.#files.size(path) : 0;
  }

  isWhole(path: string, artifact: ModelArtifact): Promise<boolean> {
    const running = this.#checks.get(path);
    if (running) return running;
    const check = this.#check(path, artifact).finally(() => this.#checks.delete(path));
    this.#checks.set(path, check);
    return check;
  }

  async #check(path: string, { bytes, sha256 }: ModelArtifact): Promise<boolean> {
    if (!(await this.#files.exists(path)) || (await this.#files.size(path)) !== bytes) return false;
    const stamp = await this.#files.stamp(path);
    if (stamp !== null && this.#passed.get(sha256) === stamp) return true;
    if ((await this.#files.sha256(path)) !== sha256) return false;
    if (stamp !== null) this.#passed.set(sha256, stamp);
    return true;
  }
}
