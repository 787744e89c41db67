import { activityPages } from './activities/module'
import { awardCenterPages } from './awardCenter/module'
import { classWorkbookScoresPages } from './classWorkbookScores/module'
import { registerPages } from './core/navigator'
import { eduyunPages } from './eduyunBind/module'
import { entrancePages } from './entrance/module'
import { errorBookPages } from './errorBook/module'
import { homeWorkPages } from './homeWork/module'
import { mainPages } from './mainPage/module'
import { messageCenterPages } from './messageCenter/module'
import { microVideoPages } from './microVideo/module'
import { personalCenterPages } from './personalCenter/module'
import { playListPages } from './playList/module'
import { registPages } from './registSteps/module'
import { selfStudyPages } from './selfStudy/module'
import { templatePages } from './templates/module'

/** Registers the pages of all rooms. The code of a page is loaded when it opens. */
export function openRooms() {
  for (const pages of [
    activityPages,
    awardCenterPages,
    classWorkbookScoresPages,
    eduyunPages,
    entrancePages,
    errorBookPages,
    homeWorkPages,
    mainPages,
    messageCenterPages,
    microVideoPages,
    personalCenterPages,
    playListPages,
    registPages,
    selfStudyPages,
    templatePages,
  ])
    registerPages(pages)
}
