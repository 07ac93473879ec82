/** Types of characters; saves and tables hold these numbers. */
export const NpcType = {
    god: 1,
    stu: 2,
    tea: 3,
    che: 4,
    gua: 5,
    fin: 6,
    dep: 7,
    pol: 8,
    rew: 10,
    tru: 12,
    par: 13,
} as const;
