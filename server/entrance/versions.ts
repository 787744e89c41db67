import { addressOf, type Family } from '../state'

/** The newest release: its content manifest and what the settings page asks for. */
export const versions: Family = (app, state) => {
  app.get('/app/student/chcp.json', c =>
    c.json({
      name: 'Tolvane网',
      ios_identifier: '',
      android_identifier: '',
      update: 'resume',
      content_url: addressOf(state, c, '/app/student'),
      min_native_interface: state.settings.minNativeInterface,
      release: state.settings.release,
    }),
  )

  app.get('/app/REVIradevud-service/rest/v6/version/phone', c =>
    c.json({
      newVersion: state.settings.release,
      downloadUrl: addressOf(state, c, '/app/student/download.html'),
      buildNumber: state.settings.minNativeInterface,
    }),
  )
}
