import { urlOf } from '@/core/config'
import { http } from '@/core/http'

/** A test that a pupil may look at and try, without any effect. */
export interface Preview {
  previewTitle: string
  title: string
  questionCount: number
  subjectId: number
  sessionId: number
  createdDate: number
  personality?: number
  requiredEmend?: boolean
  launchId: number | string
  statusId?: number
  templateType?: number
  assessmentId: number
  assessmentIdString?: string
  isOral?: boolean
  /** "ORAL", "OCR" or an ordinary one. */
  previewType?: string
  emendTypeCode?: string
  AssessmentType?: number
}

export const subjectPreviewService = {
  previews: ({ subjectId, page, pageSize }: { subjectId: number; page: number; pageSize: number }) =>
    http.page<Preview>(
      urlOf('getLookupCodeBasePath', '/sec/preview/getPreviewList', { page, pageSize, subjectId }),
    ),
}
