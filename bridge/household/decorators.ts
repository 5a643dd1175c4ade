// The injector inside @peculiar/x509 refuses to load unless it can ask for decorator metadata. The library's
// classes declare none, so "there is none" is the whole answer. Import this file before the library.
for (const name of ['getMetadata', 'getOwnMetadata']) {
  if (!(name in Reflect)) Object.assign(Reflect, { [name]: () => undefined })
}
