import {
  useId,
  useLayoutEffect,
  useRef,
  useSyncExternalStore,
  type CSSProperties,
  type MouseEvent,
} from "react";
import { dialogQueue, type ShownDialog } from "./dialogQueue";
import type { DialogHostProps } from "./types";

/** React Native's alert does nothing in a browser, so dialogs are drawn here, above all else. */
export function DialogHost({ textScale = 1 }: DialogHostProps) {
  const shown = useSyncExternalStore(dialogQueue.subscribe, dialogQueue.current);
  return shown ? <Dialog key={shown.id} dialog={shown} textScale={textScale} /> : null;
}

function Dialog({ dialog, textScale }: { dialog: ShownDialog; textScale: number }) {
  const element = useRef<HTMLDialogElement>(null);
  const titleId = useId();
  const messageId = useId();

  // Closed before it leaves the page, or the browser wouldn't give the focus back.
  useLayoutEffect(() => {
    const node: Partial<HTMLDialogElement> | null = element.current;
    if (!node) return undefined;
    // The browser's modal dialogs keep the focus inside and give it back when they go; old ones only show them.
    if (node.showModal) node.showModal();
    else node.open = true;
    return () => node.close?.();
  }, []);

  const dismiss = () => {
    if (dialog.cancelable) dialogQueue.close(dialog.id);
  };
  const dismissOutside = (event: MouseEvent) => {
    if (event.target === element.current) dismiss();
  };

  return (
    <dialog
      ref={element}
      role="alertdialog"
      aria-labelledby={titleId}
      aria-describedby={dialog.message ? messageId : undefined}
      style={{ ...styles.dialog, fontSize: 16 * textScale }}
      onClick={dismissOutside}
      onCancel={(event) => {
        event.preventDefault();
        dismiss();
      }}
    >
      <div style={styles.card}>
        <h2 id={titleId} style={styles.title}>
          {dialog.title}
        </h2>
        {dialog.message ? (
          <p id={messageId} style={styles.message}>
            {dialog.message}
          </p>
        ) : null}
        <div style={styles.buttons}>
          {dialog.buttons.map((button, index) => (
            <button
              key={index}
              type="button"
              style={{ ...styles.button, ...styles[button.style ?? "default"] }}
              onClick={() => dialogQueue.close(dialog.id, button)}
            >
              {button.text}
            </button>
          ))}
        </div>
      </div>
    </dialog>
  );
}

// The colours are those of the design, which stands on a floor above.
const styles = {
  dialog: {
    // Large letters need the width: the browser's own limit shrinks with them.
    width: "min(400px, calc(100vw - 24px))",
    maxWidth: "none",
    maxHeight: "calc(100vh - 48px)",
    margin: "auto",
    padding: 0,
    border: 0,
    borderRadius: 12,
    overflow: "auto",
    fontFamily: "'Nunito Sans', system-ui, sans-serif",
    color: "#202020",
    background: "#ffffff",
    boxShadow: "0 12px 40px #00000040",
  },
  // Names and addresses come without blanks.
  card: { padding: "24px min(24px, 5vw)", overflowWrap: "anywhere" },
  title: { margin: "0 0 8px", fontSize: "1.25em", lineHeight: 1.3, fontWeight: 700 },
  message: {
    margin: "0 0 16px",
    lineHeight: 1.45,
    whiteSpace: "pre-line",
    color: "#383838",
  },
  buttons: { display: "flex", flexWrap: "wrap", justifyContent: "flex-end", gap: 8 },
  button: {
    minHeight: 48,
    padding: "8px 16px",
    border: 0,
    borderRadius: 24,
    font: "inherit",
    fontWeight: 700,
    cursor: "pointer",
    background: "transparent",
  },
  default: { color: "#007c7c" },
  cancel: { color: "#383838" },
  destructive: { color: "#b21f1f" },
} satisfies Record<string, CSSProperties>;
