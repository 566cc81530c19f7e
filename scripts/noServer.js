// Better to read it now than on the phone.
if (!process.env.APP_API_URL) {
  console.warn('\nAPP_API_URL is not set: the app that is built now will have no server.\n');
}
