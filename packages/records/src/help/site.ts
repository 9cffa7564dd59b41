/** A setting of the build: where the product's site stands, with no closing slash. */
export const SITE_ADDRESS = 'https://vellora.example'
