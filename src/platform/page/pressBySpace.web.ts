/** React Native's web layer lets the space bar press buttons only. */
const pressed = "div[role=menuitem], div[role=switch], div[role=radio]";

document.addEventListener("keydown", (event) => {
  const { key, repeat, target } = event;
  if (key !== " " || !(target instanceof HTMLElement) || !target.matches(pressed)) return;
  // Else the page scrolls.
  event.preventDefault();
  if (!repeat) target.click();
});

export {};
