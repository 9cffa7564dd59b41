import './ProductMark.css'

/** Vellora's own mark: a V whose last stroke ends in a beat. */
export function ProductMark({ size }: { size: number }) {
  return (
    <svg className="product-mark" viewBox="0 0 32 32" width={size} height={size} aria-hidden="true">
      <rect width="32" height="32" rx="8.5" />
      <path d="M8.4 10.2 14.4 21.8 19.4 13.4" />
      <circle cx="22.6" cy="9.2" r="2.5" />
    </svg>
  )
}
