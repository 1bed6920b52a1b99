/*
 * Tells a video post by its first file and finds the pictures that stand for a post.
 */
import type { Article } from '@/api/article'
import { fileAddress, isVideoFile } from '@/utils/fileAddress'
import { videoSnapshotUrl } from '@/utils/storageUrl'

type Media = Pick<Article, 'files' | 'coverImgUrl' | 'coverUrl'>

export const isVideoPost = ({ files }: Media) => isVideoFile(files[0])

/**
 * A snapshot of the first file serves when neither cover field is filled.
 */
export const coverOf = ({ files, coverImgUrl, coverUrl }: Media) =>
  coverImgUrl || coverUrl || videoSnapshotUrl(fileAddress(files[0]), 1000)

/** What a post shows while nothing plays. */
export const picturesOf = (post: Media) => (isVideoPost(post) ? [coverOf(post)] : post.files)
