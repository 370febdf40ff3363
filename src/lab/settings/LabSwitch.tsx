import type { Action } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LabSetting } from "./LabSetting";

interface LabSwitchProps {
  title: string;
  description: string;
  select: (state: RootState) => boolean;
  store: (isOn: boolean) => Action;
  disabled?: boolean;
}

export function LabSwitch({ title, description, select, store, disabled }: LabSwitchProps) {
  const dispatch = useAppDispatch();
  return (
    <LabSetting title={title} description={description}>
      <TogglyMenuItem
        text={title}
        toggled={useAppSelector(select)}
        onToggle={(isOn) => void dispatch(store(isOn))}
        disabled={disabled}
      />
    </LabSetting>
  );
}
