const drawings = new Map<string, Promise<string | undefined>>();

async function fetchDrawing(uri: string): Promise<string | undefined> {
  const response = await fetch(uri);
  return response.ok ? response.text() : undefined;
}

/** An address that shows the drawing in the given current colour; its own address when it can't be read. */
export async function colorDrawing(uri: string, color: string): Promise<string> {
  let drawing = drawings.get(uri);
  if (!drawing) {
    drawing = fetchDrawing(uri).catch(() => undefined);
    drawings.set(uri, drawing);
  }
  const markup = await drawing;
  if (!markup) {
    drawings.delete(uri);
    return uri;
  }
  const root = new DOMParser().parseFromString(markup, "image/svg+xml").documentElement;
  if (root.localName !== "svg") return uri;
  root.setAttribute("color", color);
  return `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(root))}`;
}
