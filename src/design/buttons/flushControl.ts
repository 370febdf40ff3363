/** For controls without a margin around their text: a pointer pales them instead of shading their box. */
export const flushControl = { dataSet: { flush: true } } as object;
