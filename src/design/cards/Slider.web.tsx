import { nearestStep, type SliderProps } from "./sliderSteps";

/** The browser's own slider, which keys and screen readers can move; the page's styles draw it. */
export function Slider(props: SliderProps) {
  const { value, onValueChange, minimumValue, maximumValue, step, accessibilityLabel } = props;
  const part = ((value - minimumValue) / (maximumValue - minimumValue)) * 100;
  return (
    <input
      type="range"
      className="lumaro-slider"
      aria-label={accessibilityLabel}
      min={minimumValue}
      max={maximumValue}
      step={step}
      value={value}
      onChange={(event) => onValueChange(nearestStep(event.target.valueAsNumber, props))}
      style={{ "--part": `${part}%` } as React.CSSProperties}
    />
  );
}
