/** For controls without padding: on hover they fade instead of getting a darker background. */
export const flushControl = { dataSet: { flush: true } } as object;

/** For the selected one of several controls, which can't be pressed: it has no hover style. */
export const currentControl = { dataSet: { current: true } } as object;
