/**
 * Holds the input for a skin upload until it is sent; both files start out unset.
 */
export interface SkinUploadForm {
  name: string
  remark: string
  cover?: File
  bg?: File
}

export const newUpload = (): SkinUploadForm => ({ name: '', remark: '' })
