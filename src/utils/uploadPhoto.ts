import { sendPhotos } from './sendPhotos'

/**
 * The address of a newly picked photo. Nothing when none was picked; rejects when it didn't arrive, for who is still on the
 * page.
 */
export const uploadPhoto = () =>
  sendPhotos(
    { count: 1 },
    ([photo], upload) => upload(photo!),
    (address) => address,
  )
