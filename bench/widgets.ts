import { define, Stage } from 'zu_gui/widget/stage.fixture';
import { measure } from '../tools/bench/measure';

const stage = await Stage.open();

define(
    'bench-staff',
    `<div class="page">
        {{for person of it.people}}
        <div w-did="{{person.id}}" class="{{person.isChosen ? 'cell on' : 'cell'}}" on-tap="choose({{person.id}})">
            <div class="head"><div class="frame"></div><div class="face"></div></div>
            <span class="name">{{person.name}}</span>
            <div class="bar" style="width: {{person.energy}}%"></div>
            {{if person.isTired}}<div class="sleepy"></div>{{end}}
        </div>
        {{end}}
        <span class="money">{{it.money}}</span>
    </div>`,
);

const people = Array.from({ length: 45 }, (_, id) => ({
    id: id + 1,
    name: `学生${id}`,
    energy: id,
    isTired: id % 3 === 0,
    isChosen: id === 4,
}));
const props = { people, money: 0 };
const screen = stage.show('bench-staff', props);

measure('screen of 300 nodes, one text changed', () => {
    props.money++;
    screen.paint();
});

measure('screen of 300 nodes, opened', () => stage.show('bench-staff', props).tree!.realNode!.remove());
