import { WebPlugin } from '@capacitor/core'
import { rootConfig } from '@/core/config'
import { ASSETS_NOT_INSTALLED, type ContentUpdate } from './updateService'

interface Script {
  currentWebVersion: string
  buildVersion: string
  course: 'success' | 'nothing' | 'loadFails' | 'installFails' | 'assetsFirst'
  /** What the failures report. */
  code: number
}

const FILES = ['index.html', 'assets/main.js', 'assets/main.css', 'images/logo.png']
const STEP = 60

const step = () => new Promise(resolve => setTimeout(resolve, STEP))

/** Every version has its build number: 2.23.11 → 22311. */
function installed(): Script {
  const version = rootConfig.currentVersion
  const digits = version.split('.').map(part => part.padStart(2, '0'))
  const buildVersion = String(Number(digits.join('')))
  return { currentWebVersion: version, buildVersion, course: 'nothing', code: -1 }
}

/** A browser has the newest pages anyway: this installs nothing, it only plays the course of an update. */
class UpdateStandIn extends WebPlugin implements ContentUpdate {
  private script?: Script
  private ready = false

  /** Sets what happens from now on. Session storage "standInUpdate" does the same before the app starts. */
  play(script: Partial<Script>) {
    this.script = { ...installed(), ...script }
    this.ready = false
  }

  private get plan() {
    if (!this.script) this.play(JSON.parse(sessionStorage.getItem('standInUpdate') ?? '{}'))
    return this.script as Script
  }

  async getVersionInfo() {
    const { currentWebVersion, buildVersion } = this.plan
    return {
      currentWebVersion,
      buildVersion,
    }
  }

  async fetchUpdate() {
    const { course, code } = this.plan
    await step()
    if (course === 'nothing') return
    if (course === 'assetsFirst') {
      this.play({ ...this.plan, course: 'success' })
      step().then(() => this.notifyListeners('assetsInstalled', {}))
      throw { code: ASSETS_NOT_INSTALLED }
    }
    this.notifyListeners('filesKnown', { files: FILES })
    for (const file of FILES) {
      await step()
      if (course === 'loadFails' && file === FILES[FILES.length - 1]) {
        this.notifyListeners('loadFailed', {})
        throw { code }
      }
      this.notifyListeners('fileDownloaded', { file })
    }
    this.ready = true
    this.notifyListeners('readyToInstall', {})
  }

  async isReadyToInstall() {
    return { ready: this.ready }
  }

  async install() {
    const { course, code } = this.plan
    await step()
    if (course === 'installFails') {
      this.notifyListeners('installFailed', {})
      throw { code }
    }
    this.ready = false
  }
}

export const updateStandIn = new UpdateStandIn()
