// Rules are tested without a browser, but many stand beside code that looks at the page's address as it loads.
Object.assign(globalThis, { location: new URL('http://app/inicio.html') });
