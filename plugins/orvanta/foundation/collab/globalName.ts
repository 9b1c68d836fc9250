// sockjs-client calls the page's global object by the name that it has in Node.js.
Object.assign(globalThis, { global: globalThis })
