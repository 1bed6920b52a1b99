/** A frame of a stored video, which the object storage renders on request. */
export const videoSnapshotUrl = (video: string, milliseconds: number) =>
  `${video}?x-oss-process=video/snapshot,t_${milliseconds},m_fast`
