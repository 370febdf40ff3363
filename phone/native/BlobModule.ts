/*
 * Answers React Native's blob and file reader calls from the blob store in machine/blobs. The
 * parts of a new blob are joined in order into one byte array, which is stored under the id that
 * the caller passes, and the reader turns stored bytes back into text or a data address.
 */
import { type BlobPart, readBlob, releaseBlob, storeBlob } from "../machine/blobs";
import { reactModule } from "../machine/modules";
import { isIos } from "../machine/phone";

type Part = { type: "blob"; data: BlobPart } | { type: "string"; data: string };

reactModule("BlobModule", () => ({
  getConstants: () => ({
    BLOB_URI_SCHEME: isIos ? "blob" : "content",
    BLOB_URI_HOST: isIos ? null : "app.lumaro.blobs",
  }),
  addNetworkingHandler: () => {},
  addWebSocketHandler: () => {},
  removeWebSocketHandler: () => {},
  createFromParts: (parts: Part[], blobId: string) =>
    void storeBlob(
      new Uint8Array(
        Buffer.concat(
          parts.map((part) =>
            part.type === "blob" ? readBlob(part.data) : Buffer.from(part.data),
          ),
        ),
      ),
      blobId,
    ),
  release: releaseBlob,
}));

reactModule("FileReaderModule", () => ({
  readAsText: async (blob: BlobPart, encoding: BufferEncoding) =>
    Buffer.from(readBlob(blob)).toString(encoding.toLowerCase() as BufferEncoding),
  // A blob without a type is labelled as general binary data, so the address has a media type in
  // either case.
  readAsDataURL: async (blob: BlobPart & { type?: string }) =>
    `data:${blob.type || "application/octet-stream"};base64,${Buffer.from(readBlob(blob)).toString("base64")}`,
}));
