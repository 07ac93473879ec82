import { floatOperation } from 'app_a/util/tool';
import { CurrencyStoreC } from 'app_b/ecs/component/school_store_c';
import { AdBuffC, BuffC } from 'app_b/scene/component/buff_c';
import { EconomyC } from 'app_b/scene/component/school_c';
import { getAllHourlyIncome, getHourlySpend } from 'app_b/widget/economy/economy_tool';
import { scaAnim } from 'app_c/widget/tool/anim';
import { FrameTime, PauseSingle } from 'zu_common/scene/single/global';
import type { Widget } from 'zu_gui/widget/widget';
import { listenModify, type ModifyEvent, read, type Single, type World } from 'zu_utils/util/ecs';

export enum RollType {
    Money = 0,
    Income = 1,
    Diamond = 2,
}

interface Display {
    rollPaint?(value: number): void;
    setGold?(): void;
    incomeUpdata?(): void;
}

/** Approximate number of frames that a number takes to count up. */
const FRAMES = 120;
const PULSE_MS = 800;

/**
 * A number that counts up on its displays when it rises. `peak` is the scale of the icon's pulse, `refresh` the
 * display's method that shows the current value at once.
 */
class Roll {
    displays: readonly Widget[] = [];
    private target?: number;
    private step = 0;

    constructor(
        public shown: number,
        private peak: number,
        private refresh: 'setGold' | 'incomeUpdata',
        private clock: PauseSingle,
    ) {}

    /**
     * Counts from the shown value to the target, also if another count is running. While the clock is paused, shows the
     * target immediately, since no frames run.
     */
    countTo(target: number, difference = floatOperation(target, this.shown, 'sub')) {
        if (this.clock.isPause) return this.jumpTo(target);
        this.target = target;
        this.step = floatOperation(difference, FRAMES, 'div', 5);
        for (const display of this.displays) scaAnim(display, 'icon', 1, this.peak, undefined, PULSE_MS);
    }

    jumpTo(value: number) {
        this.target = undefined;
        this.shown = value;
        for (const display of this.displays) (display as Display)[this.refresh]?.();
    }

    change(value: number) {
        if (value > this.shown) this.countTo(value);
        else this.jumpTo(value);
    }

    /** Shows the target of a running count. */
    finish() {
        if (this.target !== undefined) this.jumpTo(this.target);
    }

    /** Advances the count by one simulated frame. Repaints if the frame can be rendered or the count ends. */
    run(isSeen: boolean) {
        if (this.target === undefined) return;
        const next = floatOperation(this.shown, this.step, 'add', 5);
        const isOver = next >= this.target;
        this.shown = isOver ? this.target : next;
        if (isOver) this.target = undefined;
        if (!isSeen && !isOver) return;
        for (const display of this.displays) (display as Display).rollPaint?.(this.shown);
    }
}

type IncomeSources = [Single<EconomyC>, Single<BuffC>, Single<AdBuffC>];

/** Returns the hourly income: `gross` is before wages, `shown` after wages. An ad doubles the income, not the wages. */
function countIncome([{ data: economy }, { data: buffs }, { data: ad }]: IncomeSources) {
    const gross = getAllHourlyIncome(economy, buffs);
    const net = floatOperation(gross, getHourlySpend(economy), 'sub', 1);
    return { gross, shown: ad.state ? floatOperation(net, gross, 'add', 1) : net };
}

/** Makes the displayed money and hourly income count up when they rise. */
export class SchoolRollingSys {
    private money!: Roll;
    private income!: Roll;

    setup(world: World) {
        const { shown } = countIncome([world.fetchData(EconomyC), world.fetchData(BuffC), world.fetchData(AdBuffC)]);
        const clock = world.single(PauseSingle);
        this.money = new Roll(world.single(CurrencyStoreC).hasCurrency(), 1.5, 'setGold', clock);
        this.income = new Roll(shown, 1.8, 'incomeUpdata', clock);
    }

    /** Registers a live list of displays: open ones are added and closed ones removed. */
    addWiatUpdateView(type: RollType, displays: readonly Widget[]) {
        if (type === RollType.Money) this.money.displays = displays;
        if (type === RollType.Income) this.income.displays = displays;
    }

    @read(FrameTime)
    run([{ data: frame }]: [Single<FrameTime>]) {
        this.money.run(frame.isRendered);
        this.income.run(frame.isRendered);
    }

    @listenModify(PauseSingle)
    @read(PauseSingle)
    pause(_event: ModifyEvent, [{ data: clock }]: [Single<PauseSingle>]) {
        if (!clock.isPause) return;
        this.money.finish();
        this.income.finish();
    }

    @listenModify(CurrencyStoreC)
    @read(CurrencyStoreC)
    changeGold(_event: ModifyEvent, [{ data: currency }]: [Single<CurrencyStoreC>]) {
        this.money.change(currency.hasCurrency());
    }

    @listenModify(EconomyC)
    @read(EconomyC, BuffC, AdBuffC)
    changeEconomyC(_event: ModifyEvent, sources: IncomeSources) {
        this.income.change(countIncome(sources).shown);
    }

    /** Called when the effects of the cards change: some add an hourly income. */
    @listenModify(BuffC)
    @read(EconomyC, BuffC, AdBuffC)
    changeCards(_event: ModifyEvent, sources: IncomeSources) {
        this.income.change(countIncome(sources).shown);
    }

    /** Called when an ad starts to double the income, and when this effect ends. */
    @listenModify(AdBuffC)
    @read(EconomyC, BuffC, AdBuffC)
    dobuleIncome(_event: ModifyEvent, sources: IncomeSources) {
        const { gross, shown } = countIncome(sources);
        if (sources[2].data.state) this.income.countTo(shown, gross);
        else this.income.jumpTo(shown);
    }
}
