/** Events between pages, for `Register`. */
export const REGISTER_KEY = {
    lock_library: 'lock_library',
    close_book_detail: 'close_book_detail',
    close_book: 'close_book',
    book_pointer: 'book_pointer',
    book_detail_pointer: 'book_detail_pointer',
    close_competition: 'close_competition',
} as const;
