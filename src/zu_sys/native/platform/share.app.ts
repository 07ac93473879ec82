/*
 * Shares text and images through the app's Share service. The content travels as one JSON string
 * after the platform's name.
 */
import { Native } from 'zu_sys/native_impl/core/index.app';
import { methodWithReply } from 'zu_sys/native_impl/util/facade.app';

const shareText = methodWithReply(Native.Share, 'shareText');
const shareImage = methodWithReply(Native.Share, 'shareImage');

const text = (platform: string) => (text: string) => shareText(platform, JSON.stringify({ text }));
const image = (platform: string) => (path: string) => shareImage(platform, JSON.stringify({ path }));

export const Share = {
    // Takes a `url` as well, so `text('qq')` can't build it. JSON.stringify leaves out a `url`
    // that is undefined.
    qq_text: (text: string, url: string) => shareText('qq', JSON.stringify({ text, url })),
    wx_text: text('wx'),
    weibo_text: text('weibo'),
    qq_image: image('qq'),
    wx_image: image('wx'),
    weibo_image: image('weibo'),
};
