import * as readers from "#/services/answerReaders";

export async function readList<T>(
  response: Response,
  readRecord?: readers.ReadRecord<T>,
): Promise<T[]> {
  if (!response.ok) throw new Error(`The backend answered with status ${response.status}`);
  return readers.readList(readRecord)(response);
}
