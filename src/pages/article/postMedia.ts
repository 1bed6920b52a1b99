import type { Article } from '@/api/article'
import { fileAddress } from '@/utils/fileAddress'
import { videoSnapshotUrl } from '@/utils/storageUrl'

type Media = Pick<Article, 'files' | 'coverImgUrl' | 'coverUrl'>

/** No field tells a video from a picture; its file's name does. */
export const isVideoPost = ({ files }: Media) => /\.(mp4|m4v|mov|webm|3gp)([?#]|$)/i.test(fileAddress(files[0]))

export const coverOf = ({ files, coverImgUrl, coverUrl }: Media) =>
  coverImgUrl || coverUrl || videoSnapshotUrl(fileAddress(files[0]), 1000)

/** What a post shows while nothing plays. */
export const picturesOf = (post: Media) => (isVideoPost(post) ? [coverOf(post)] : post.files)
