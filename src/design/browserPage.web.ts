import { atomColors } from "./tokens/atomColors";
import { theme } from "./tokens/theme";

const sliderTrack = `linear-gradient(to right, ${atomColors.T70PersianGreen} var(--part), ${atomColors.N40LightGray} var(--part))`;
const sliderThumb = `width: 28px; height: 28px; border-radius: 50%; background: ${atomColors.N10White};
  border: 2px solid ${atomColors.T70PersianGreen}; box-shadow: 0 1px 4px rgba(0, 0, 0, 0.25);`;

/** Lies over a control's own colour. `flushControl` and `currentControl` set `data-flush` and `data-current`. */
const hoverTint = "linear-gradient(#00000008 0 100%)";

/** Selects icons, but not pictures and logos, by their `viewBox`. */
const signs = ["24 24", "36 36", "16 16"].map((size) => `[viewBox="0 0 ${size}"]`).join();

/** In a system's high-contrast mode, icons get the colour of the text beside them. */
const systemColors = `@media (forced-colors: active) {
  svg:is(${signs}) :not([stroke=none])[stroke] { stroke: currentColor; }
  svg:is(${signs}) :not([fill=none])[fill] { fill: currentColor; }
  svg:is(${signs}) circle:not([fill=none]):not(:only-child) { fill: none; stroke: currentColor; }
  img[src^="data:image/svg"] { filter: brightness(0); }
  @media (prefers-color-scheme: dark) { img[src^="data:image/svg"] { filter: brightness(0) invert(1); } }
}`;

/**
 * Chrome tints what it fills in, which would cover the field's line and corners. It also shows texts before the app
 * hears of them, while the label still lies in their place.
 */
const filledByBrowser = `input:-webkit-autofill { -webkit-background-clip: text; }
input:-webkit-autofill + [data-floating] { top: -2px; bottom: auto !important; }`;

/** Styles for hover, the focus ring, the selection, the highlight of a tap and scroll bars. */
const css = `html { -webkit-text-size-adjust: 100%; -webkit-tap-highlight-color: transparent; }
body { background: ${atomColors.N10White}; -webkit-font-smoothing: antialiased; -moz-osx-font-smoothing: grayscale; }
:focus { outline: none; }
:focus-visible { outline: 3px solid ${atomColors.B60LMRBlueLight}; outline-offset: 2px; }
:is([role=menuitem], [data-ring=inside]):focus-visible { outline-offset: -3px; }
@media (hover: hover) {
  :is([role=button], [role=menuitem]):not([aria-disabled=true], [aria-busy=true], [data-current]):hover { background-image: ${hoverTint}; }
  [role=button][data-flush]:not([aria-disabled=true]):hover { background-image: none; opacity: 0.75; }
}
input:not([type=range], [type=checkbox]):focus-visible, textarea:focus-visible { outline: none; }
input, textarea { caret-color: ${atomColors.T80LMRTealDark}; }
${filledByBrowser}
input:placeholder-shown { text-overflow: ellipsis; }
[dir] { text-wrap-style: pretty; }
h1, h2 { text-wrap-style: balance; }
input::-webkit-search-cancel-button, input::-ms-reveal { display: none; }
dialog::backdrop { background: ${theme.transparentColors.blackTransparentDark}; }
::selection { background: ${atomColors.T20LightCyan}; }
.lumaro-slider { appearance: none; width: 100%; height: 44px; margin: 0; background: none; cursor: pointer; border-radius: 8px; }
.lumaro-slider::-webkit-slider-runnable-track { height: 6px; border-radius: 3px; background: ${sliderTrack}; }
.lumaro-slider::-moz-range-track { height: 6px; border-radius: 3px; background: ${sliderTrack}; }
.lumaro-slider::-webkit-slider-thumb { appearance: none; margin-top: -11px; ${sliderThumb} }
.lumaro-slider::-moz-range-thumb { box-sizing: border-box; ${sliderThumb} }
.lumaro-switch { appearance: none; position: relative; flex: none; width: 52px; height: 48px; margin: -12px 0; cursor: pointer; forced-color-adjust: none; }
.lumaro-switch::before, .lumaro-switch::after { content: ""; position: absolute; transition: 0.15s; }
.lumaro-switch::before { inset: 9px 0; border-radius: 15px; background: ${atomColors.N60SpanishGray}; }
.lumaro-switch::after { top: 12px; left: 3px; width: 24px; height: 24px; border-radius: 50%; background: ${atomColors.N10White}; box-shadow: 0 1px 3px rgba(0, 0, 0, 0.3); }
.lumaro-switch:checked::before { background: ${atomColors.T70PersianGreen}; }
.lumaro-switch:checked::after { translate: 22px; }
.lumaro-switch[aria-disabled=true] { cursor: default; opacity: 0.5; }
.lumaro-switch:focus-visible { outline: none; }
.lumaro-switch:focus-visible::before { outline: 3px solid ${atomColors.B60LMRBlueLight}; outline-offset: 2px; }
${systemColors}
* { scrollbar-width: thin; scrollbar-color: ${atomColors.N50Silver} transparent; }
`;

function addStyles() {
  if (document.getElementById("lumaro-page")) return;
  const style = document.createElement("style");
  style.id = "lumaro-page";
  style.textContent = css;
  document.head.append(style);
}

/** Loads the fonts by script. With a style sheet the browser would load them only after drawing the page. */
async function loadFonts(): Promise<void> {
  if (typeof FontFace === "undefined") return;
  const faces = ["400", "500", "700"].map((weight) => {
    const file = `url("/fonts/NunitoSans-${weight}.woff2") format("woff2")`;
    return new FontFace("Nunito Sans", file, { weight, display: "swap" });
  });
  for (const face of faces) document.fonts.add(face);
  await Promise.allSettled(faces.map((face) => face.load()));
}

addStyles();

/** The start screen waits for this, so that the first text is drawn in its own font. */
export const fontsReady: Promise<void> = loadFonts();
