/** The bundler answers an asset's import with its number in the bundle. */
declare module '*.wav' {
  const asset: number;
  export default asset;
}
