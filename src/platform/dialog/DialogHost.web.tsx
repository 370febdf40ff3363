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

/** React Native's `Alert` does nothing in browsers, so dialogs are drawn here, styled like the app's popup. */
export function DialogHost({ fontSize = 15 }: DialogHostProps) {
  const shown = useSyncExternalStore(dialogQueue.subscribe, dialogQueue.current);
  return shown ? <Dialog key={shown.id} dialog={shown} fontSize={fontSize} /> : null;
}

function Dialog({ dialog, fontSize }: { dialog: ShownDialog; fontSize: number }) {
  const element = useRef<HTMLDialogElement>(null);
  const titleId = useId();
  const messageId = useId();

  // Closed before it is removed from the page; otherwise the browser wouldn't restore the focus.
  useLayoutEffect(() => {
    const node: Partial<HTMLDialogElement> | null = element.current;
    if (!node) return undefined;
    // `showModal` keeps the focus inside and restores it on closing. Old browsers lack it and only show the dialog.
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
      style={{ ...styles.dialog, fontSize }}
      onClick={dismissOutside}
      onCancel={(event) => {
        event.preventDefault();
        dismiss();
      }}
    >
      <div style={styles.card}>
        <div style={styles.texts}>
          <h2 id={titleId} style={styles.title}>
            {dialog.title}
          </h2>
          {dialog.message ? (
            <p id={messageId} style={styles.message}>
              {dialog.message}
            </p>
          ) : null}
        </div>
        <div style={styles.buttons}>
          {dialog.buttons.map((button, index) => (
            <button
              key={index}
              type="button"
              // The dialog would cut off a ring outside.
              data-ring="inside"
              style={{
                ...styles.button,
                ...(index > 0 && styles.divided),
                ...(button.style === "destructive" && styles.destructive),
              }}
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

// Looks like `CenteredModal`, which this folder may not import.
const styles = {
  dialog: {
    maxWidth: "min(560px, calc(100vw - 20px))",
    margin: "auto",
    padding: 0,
    border: 0,
    borderRadius: 4,
    overflow: "hidden",
    fontFamily: "'Nunito Sans', system-ui, sans-serif",
    lineHeight: 1.4,
    color: "#383838",
    background: "#ffffff",
    boxShadow: "2px 2px 3.84px #00000040",
  },
  card: { display: "flex", flexDirection: "column", maxHeight: "80vh" },
  // Long names and addresses have no spaces to break at.
  texts: { padding: 20, overflow: "auto", overflowWrap: "anywhere" },
  title: { margin: 0, fontSize: "1.4em", fontWeight: 700 },
  message: { margin: "16px 0 0", whiteSpace: "pre-line" },
  buttons: { display: "flex", flexShrink: 0, borderTop: "1px solid #ededed" },
  button: {
    flex: 1,
    minHeight: 48,
    padding: "12px 8px",
    border: 0,
    font: "inherit",
    color: "inherit",
    overflowWrap: "anywhere",
    cursor: "pointer",
    background: "transparent",
  },
  divided: { borderInlineStart: "1px solid #ededed" },
  destructive: { color: "#b21f1f" },
} satisfies Record<string, CSSProperties>;
