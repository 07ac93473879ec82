/**
 * Answers at once with a fixed string instead of awaiting a message.
 */
export const Push = {
    aliyun: async () => '',
};
