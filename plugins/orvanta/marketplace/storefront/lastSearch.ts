/** Where the user has left the storefront, for the way back from a product. */
export const lastSearch = { route: 'marketplace', searchKey: '', page: 0, productId: '' }
