/** React Native's web layer lets the space bar press buttons only, so these are added. */
const pressed = "div[role=menuitem], div[role=switch], div[role=radio]";

document.addEventListener("keydown", (event) => {
  const { key, repeat, target } = event;
  if (key !== " " || !(target instanceof HTMLElement) || !target.matches(pressed)) return;
  // Otherwise the page scrolls.
  event.preventDefault();
  if (!repeat) target.click();
});

export {};
