/** The bundler answers a picture's import with its number in the bundle. */
declare module '*.png' {
  const asset: number;
  export default asset;
}
