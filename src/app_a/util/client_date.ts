const twoDigits = (value: number) => String(value).padStart(2, '0');

const FIELDS = {
    year: (date: Date) => date.getFullYear(),
    month: (date: Date) => date.getMonth() + 1,
    day: (date: Date) => date.getDate(),
    hour: (date: Date) => date.getHours(),
    minute: (date: Date) => date.getMinutes(),
    second: (date: Date) => date.getSeconds(),
};

/**
 * Time of the server: the device's clock, corrected by the difference at the sign-in. Doesn't use the framework's
 * clock, which stops while a phone sleeps. An instance holds a date and formats it.
 */
export class ClientDate {
    static readonly OneHour = 3600;
    static readonly OneDay = 86400;
    /** Offset of UTC+8 in seconds: calendar days are counted in this time zone. */
    static readonly EightHour = 28800;
    static readonly OneDayMs = 86400000;
    static readonly EightHourMs = 28800000;
    static readonly sevenDayMs = 604800000;

    static diff = 0;
    static lastClickTime = 0;

    private readonly date: Date;

    constructor(time: number) {
        this.date = new Date(time);
    }

    static updateTime(serverTime: number) {
        ClientDate.diff = Date.now() - serverTime;
    }

    static now(): number {
        return Date.now() - ClientDate.diff;
    }

    /** Returns false for a tap less than `interval` milliseconds after the last accepted one. */
    static checkClickDelay(interval = 300): boolean {
        const time = Date.now();
        if (time < ClientDate.lastClickTime + interval) return false;
        ClientDate.lastClickTime = time;
        return true;
    }

    static convertSecondToTimeStr(seconds: number): string {
        const hours = Math.floor(seconds / ClientDate.OneHour);
        const minutes = Math.floor((seconds - hours * ClientDate.OneHour) / 60);
        return [hours, minutes, seconds - hours * ClientDate.OneHour - minutes * 60].map(twoDigits).join(':');
    }

    getTimeStr(field: keyof typeof FIELDS): string {
        return twoDigits(FIELDS[field](this.date));
    }

    parseTime(): { day: [year: number, month: string, day: string]; time: [string, string, string] } {
        return {
            day: [this.date.getFullYear(), this.getTimeStr('month'), this.getTimeStr('day')],
            time: [this.getTimeStr('hour'), this.getTimeStr('minute'), this.getTimeStr('second')],
        };
    }
}
