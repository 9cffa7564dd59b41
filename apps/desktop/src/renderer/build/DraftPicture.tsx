/** A draft's first picture, where a video would play. */
export function DraftPicture({ address }: { readonly address: string }) {
  return <img className="ph-fill" src={address} alt="" draggable={false} />
}

export function isPicture(reel: string | undefined): reel is string {
  return reel !== undefined && /\.jpg$/i.test(reel)
}
