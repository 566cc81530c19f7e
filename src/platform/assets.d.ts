/* The bundler answers an asset's import with its number in the bundle. */

declare module '*.png' {
  const asset: number;
  export default asset;
}

declare module '*.wav' {
  const asset: number;
  export default asset;
}
