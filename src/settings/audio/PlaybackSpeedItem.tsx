import { SliderMenuItem } from "#/design/cards/SliderMenuItem";
import { selectSoundPlaySpeed, setSoundPlaySpeed } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";

/** The playback speed of recordings and generated speech. */
export function PlaybackSpeedItem() {
  const dispatch = useAppDispatch();
  const speed = useAppSelector(selectSoundPlaySpeed) || 1;
  return (
    <SliderMenuItem
      text={`${useAppText("sound_playbackSpeedTitle")}: ${speed.toFixed(1)}x`}
      minimumValue={0.5}
      maximumValue={1.5}
      step={0.1}
      currentValue={speed}
      updateValue={(value) => dispatch(setSoundPlaySpeed(value))}
    />
  );
}
