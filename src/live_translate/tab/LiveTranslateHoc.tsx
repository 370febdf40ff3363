/*
 * Feeds the live-translate tab with languages from the store, and renders nothing until there is a
 * source language.
 */
import { useEffect } from "react";
import {
  selectLiveTranslateSourceLanguage,
  selectTargetLanguage,
  selectUserLocale,
  setLiveTranslateSourceLanguageCode,
} from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { LiveTranslate } from "./LiveTranslate";

/** The staff's language is the app's until another one is chosen. */
export function LiveTranslateHoc() {
  const dispatch = useAppDispatch();
  const source = useAppSelector(selectLiveTranslateSourceLanguage);
  const target = useAppSelector(selectTargetLanguage);
  const userLocale = useAppSelector(selectUserLocale);
  useEffect(() => {
    // Runs only without a source, so a language that was already chosen isn't overwritten. If the
    // locale is missing too, the effect waits until one is there.
    if (!source && userLocale) dispatch(setLiveTranslateSourceLanguageCode(userLocale));
  }, [dispatch, source, userLocale]);
  if (!source) return null;
  return <LiveTranslate driverLanguage={source} responderLanguage={target} />;
}
