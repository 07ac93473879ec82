/** Icons of the atlas for the bubbles over characters and rooms, row by row from the upper left. */
// biome-ignore format: eight a row, as in the atlas
export const atlasIcons = [
    'activity', 'angry', 'conditioner', 'cou_injured', 'dangang', 'dinner', 'dinnerchaire', 'double',
    'doze_off', 'drinks', 'find_item1', 'find_item2', 'find_item3', 'find_item4', 'find_item5', 'find_item6',
    'go_fight', 'guizi', 'hamburger', 'happy', 'play_truant', 'puppy_love', 'qiuchang', 'qiumen',
    'recruit', 'shangke', 'shop', 'terrified', 'tv', 'yinshuiji', 'zhuoyi', 'ques_answer',
    'dianji_kuang', 'book_10207', 'book_10208', 'book_10209', 'book_10210', 'book_10211', 'book_10212', 'book_10213',
    'book_10214', 'book_10215', 'book_10216', 'book_10217', 'book_10218', 'book_10219', 'book_10220', 'book_10221',
    'book_10222', 'book_10223', 'book_10224', 'book_10226', 'book_10227', 'book_10201', 'book_10202', 'book_10203',
    'book_10204', 'book_10205', 'book_10206', 'book_10225', 'book_10228', 'book_10229', 'book_10230',
] as const;
