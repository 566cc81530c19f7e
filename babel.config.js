/** Jest's modules know no `import()`: there it becomes a `require` that answers with a promise. */
const importByRequire = ({ template }) => {
  const load = template.expression('Promise.resolve().then(() => require(PATH))');
  return {
    visitor: {
      Import: ({ parentPath }) => parentPath.replaceWith(load({ PATH: parentPath.node.arguments[0] })),
    },
  };
};

module.exports = (api) => ({
  presets: ['babel-preset-expo'],
  plugins: api.env('test') ? [importByRequire] : [],
});
