import { registerPages } from './core/navigator'
import { eduyunPages } from './eduyunBind/module'
import { entrancePages } from './entrance/module'
import { mainPages } from './mainPage/module'
import { registPages } from './registSteps/module'
import { templatePages } from './templates/module'

/** Every room hands in its pages here; their code is loaded when the first of them opens. */
export function openRooms() {
  for (const pages of [entrancePages, mainPages, registPages, eduyunPages, templatePages])
    registerPages(pages)
}
