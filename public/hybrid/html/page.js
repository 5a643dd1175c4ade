// The app gives the heights of its bars in the query, and closes the page when it is told "back".
const query = new URLSearchParams(location.search)
for (const name of ['customBar', 'statusBar']) {
  const height = Number(query.get(name))
  if (height > 0) document.documentElement.style.setProperty(`--${name}`, `${height}px`)
}

// The page wears the theme of the app around it.
const theme = getComputedStyle(parent.document.documentElement)
for (const name of ['--page-bg', '--text', '--text-soft', '--line', '--color-scheme']) {
  document.documentElement.style.setProperty(name, theme.getPropertyValue(name))
}

const goBack = () => parent.postMessage('back', location.origin)
document.querySelector('header button').addEventListener('click', goBack)
addEventListener('keydown', (event) => event.key === 'Escape' && goBack())
