// The phones' bundler, as far as the code can tell.
const { createTransformer } = require("babel-jest").default;

/** The bundler makes every module strict. Without it a wrong write passes in silence. */
const strict = ({ types }) => ({
  visitor: {
    Program({ node }) {
      node.directives.push(types.directive(types.directiveLiteral("use strict")));
    },
  },
});

module.exports = {
  createTransformer: ({ system }) =>
    createTransformer({
      // The test tool can't follow import().
      plugins: ["dynamic-import-node", strict],
      caller: { name: "metro", bundler: "metro", platform: system, engine: "hermes" },
    }),
};
