// The original brings all that long lists need into the first load, and nobody animates one this way.
export default function AnimatedList() {
  throw new Error(
    "Left out of the web build: see metro.config.js. Reanimated has animated lists too.",
  );
}
