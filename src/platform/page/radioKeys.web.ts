/**
 * Makes the arrow keys work for `div` radio buttons inside a radio group. A key listener looks up
 * the direction here, picks the neighbour in document order or, for up and down in a group of
 * several lines, the nearest one by position, then focuses and clicks it.
 */
const steps: Record<string, { isLine: boolean; isBack: boolean }> = {
  ArrowRight: { isLine: false, isBack: false },
  ArrowLeft: { isLine: false, isBack: true },
  ArrowDown: { isLine: true, isBack: false },
  ArrowUp: { isLine: true, isBack: true },
};

/** The nearest radio button in the line above or below, if there is one. */
function findInNextLine(radios: HTMLElement[], from: HTMLElement, isBack: boolean) {
  const here = from.getBoundingClientRect();
  const distance = (radio: HTMLElement) => {
    const { top, left } = radio.getBoundingClientRect();
    const lines = isBack ? here.top - top : top - here.top;
    // Under half a height away counts as the same line, which also rules out `from` itself. One
    // pixel of height weighs as much as 100 sideways: 50 down and 30 aside gives 5030.
    return lines < here.height / 2 ? Infinity : lines * 100 + Math.abs(left - here.left);
  };
  const nearest = radios.reduce((one, other) => (distance(other) < distance(one) ? other : one));
  return distance(nearest) === Infinity ? undefined : nearest;
}

/** The arrow keys choose, as in a browser's own radio buttons. */
document.addEventListener("keydown", (event) => {
  const step = steps[event.key];
  const { target } = event;
  if (!step || !(target instanceof HTMLElement) || !target.matches("div[role=radio]")) return;
  const group = target.closest("[role=radiogroup]");
  if (!group) return;
  // Otherwise the page scrolls.
  event.preventDefault();
  const radios = [...group.querySelectorAll<HTMLElement>("div[role=radio]")];
  const tops = radios.map((radio) => radio.getBoundingClientRect().top);
  const isGrid = new Set(tops).size > 1;
  // Past either end the index finds nothing, so the choice stays and doesn't wrap around.
  const next =
    step.isLine && isGrid
      ? findInNextLine(radios, target, step.isBack)
      : radios[radios.indexOf(target) + (step.isBack ? -1 : 1)];
  next?.focus();
  next?.click();
});

export {};
