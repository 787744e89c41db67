import { ask } from '@/common-components/dialogs/asking'
import { contactCustomer } from '@/core/customerService'
import { showAlert } from '@/core/notices'
import type { PageLife } from '@/core/page'
import { OWN_FAULTS, REFUSED, type SpeechError } from '@/platform/speech'
import type { SpeechEngine } from './engines'

/** The engines can't record at all, whatever the pupil does in the test. */
const NO_MICROPHONE = [REFUSED, '-1001', '10118', '10108', '65527']
const NO_NETWORK = ['57352', '-7', '-8', '-9']

/** Tells the pupil why there is no score, and what helps. */
export async function tellFailure(
  { page, replaceBy, close }: PageLife,
  engine: SpeechEngine,
  error: SpeechError,
) {
  const { code } = error
  if (code === REFUSED) showAlert('提示', '必须打开录音权限哦！')
  if (NO_MICROPHONE.includes(code)) {
    await replaceBy('pages/templates/component/article/oralRecordingSetting', { data: { code } })
  } else if (NO_NETWORK.includes(code)) {
    const text = `网络状况不佳，无法批改…<br><small>错误码：[${code}]</small>`
    const wantsHelp = await ask({ text, yes: '请联系客服', no: '回头再来' }, page)
    if (wantsHelp) await contactCustomer()
    else if (wantsHelp === false) close()
  } else showAlert('提示', OWN_FAULTS.includes(code) ? error.message : engine.explain(error))
}
