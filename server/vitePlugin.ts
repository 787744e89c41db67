import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import type { Connect, Plugin } from 'vite'
import { createPlatform } from './platform'

/** Everything else belongs to the app's own files. */
const PLATFORM_PATHS = /^\/(api|cdn|zuul|wechat|app|static_res|ip|vrl|hosted-video|storage|speech|stand-in)\//

function platformMiddleware(): Connect.NextHandleFunction {
  const platform = createPlatform()
  const listener = getRequestListener(
    async (request, { outgoing }) => {
      try {
        return await platform.fetch(request)
      } catch {
        // An invalid answer, since a browser silently repeats a request whose connection just breaks.
        outgoing.socket?.end('no answer')
        return RESPONSE_ALREADY_SENT
      }
    },
    { overrideGlobalObjects: false },
  )
  return (incoming, outgoing, next) =>
    PLATFORM_PATHS.test(incoming.url ?? '') ? void listener(incoming, outgoing) : next()
}

/** Lets the address of the app answer as the platform, both in development and for the built app. */
export function standInServer(): Plugin {
  return {
    name: 'stand-in-server',
    // Vite's own answers to preflight requests don't allow credentials.
    config: () => ({ server: { cors: false }, preview: { cors: false } }),
    configureServer: server => void server.middlewares.use(platformMiddleware()),
    configurePreviewServer: server => void server.middlewares.use(platformMiddleware()),
  }
}
