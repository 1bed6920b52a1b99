/** Group-buys, stalls and stores name their picture and their title differently. */
export interface ListedItem {
  title?: string
  name?: string
  backgroundPictureUrl?: string
  backgroundFile?: string
  shopPic?: string
}

/** The first of its pictures. */
export const pictureOf = ({ backgroundPictureUrl, backgroundFile, shopPic }: ListedItem) =>
  backgroundPictureUrl || backgroundFile || shopPic
