/** Group-buys, stalls and stores name their picture and their title differently. */
export interface ListedItem {
  title?: string
  name?: string
  backgroundPictureUrl?: string
  backgroundFile?: string
  shopPic?: string
}
