// Nothing runs, nothing is loaded, nothing is sent. Pictures and fonts come in the document itself.
const POLICY = "default-src 'none'; style-src 'unsafe-inline'; img-src data:; font-src data:"

const STYLE =
  'body { margin: 8px; overflow-wrap: break-word } img { max-width: 100% } th, td { padding: 1px 4px }'

/** What the frame shows. The policy holds from where it stands, so it stands first. */
export const toFramedDocument = (html: string): string =>
  `<!doctype html><meta http-equiv="Content-Security-Policy" content="${POLICY}"><meta charset="utf-8"><style>${STYLE}</style>${html}`
