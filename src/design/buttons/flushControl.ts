/** For controls without a margin around their text: a pointer pales them instead of shading their box. */
export const flushControl = { dataSet: { flush: true } } as object;

/** For the one of several controls that is in force, where a press does nothing: a pointer doesn't shade it. */
export const currentControl = { dataSet: { current: true } } as object;
