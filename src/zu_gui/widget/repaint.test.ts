/*
 * Compares repainting with rendering from scratch: one page is repainted again and again with
 * random data, and after each repaint a new page with the same data has to give the same drawing.
 * The template mixes conditions, loops, keyed items and nested widgets. The old page stays alive
 * through all runs, so each run starts from the state that the previous one left.
 */
import fc from 'fast-check';
import { beforeAll, expect, test } from 'vitest';
import { flushPaint } from './flush';
import { define, Stage } from './stage.fixture';

let stage: Stage;

beforeAll(async () => {
    stage = await Stage.open();
    define('test-badge', '<span id="{{it.id}}">{{it.text}}</span>');
    define('test-dot', '<div></div>');
    define('test-flag', '<div title="{{it.text}}"></div>');
    // The inner widget is chosen by `kind`, so a person whose `isNew` changes swaps a badge for a
    // flag in the same place.
    define('test-sign', '<widget w-tag="{{it.kind}}">{ "id": 1, "text": {{it.text}} }</widget>');
    define(
        'test-page',
        `<div title="{{it.title}}" style="opacity: {{it.isDim ? 0.5 : 1}}; width: 300px">
            <span>校长</span>
            {{if it.count > 3}}<span>{{it.count}} 个学生</span><div id="many"></div>
            {{elseif it.count}}<div id="few"><span>{{it.count}}</span></div>{{end}}
            {{for person of it.people}}
                <div w-did="{{person.id}}" id="{{person.id}}" class="{{person.isNew ? 'a b' : 'a'}}">
                    <badge$ id="{{person.id}}" text="{{person.name}}" style="left: {{person.id}}px"></badge$>
                    <sign$ title="{{person.id}}">{ "kind": "{{person.isNew ? 'test-flag' : 'test-badge'}}", "text": {{person.name}} }</sign$>
                    <dot$ title="{{person.name}}" class="{{person.isNew ? 'a b' : 'a'}}"></dot$>
                    {{if person.isNew}}<span>新来的</span>{{end}}
                </div>
                {{if person.isNew}}<div title="after {{person.id}}"></div>{{end}}
            {{end}}
            {{for key, value of it.marks}}<span>{{key}}：{{value}}</span>{{end}}
            <div><span>{{it.title}}{{if it.isDim}}（关）{{end}}</span></div>
        </div>`,
    );
});

/**
 * Ids are unique because `w-did` identifies the items by them. The range of `count` reaches all
 * outcomes of the condition: 5 shows `many`, 2 shows `few` and 0 shows neither.
 */
const data = fc.record({
    title: fc.constantFrom('甲', '乙', ''),
    isDim: fc.boolean(),
    count: fc.integer({ min: 0, max: 5 }),
    people: fc.uniqueArray(
        fc.record({ id: fc.integer({ min: 1, max: 9 }), name: fc.constantFrom('小明', '小红'), isNew: fc.boolean() }),
        { selector: ({ id }) => id, maxLength: 7 },
    ),
    marks: fc.dictionary(fc.constantFrom('语文', '数学', '英语'), fc.integer({ min: 0, max: 9 })),
});

test('a screen repainted with any data looks as if it were new', () => {
    const old = stage.show('test-page', { people: [], marks: {} });
    fc.assert(
        fc.property(data, (props) => {
            old.setProps(props);
            old.paint();
            const fresh = stage.show('test-page', props);
            // Both pages are drawn after the flush at the end of `stage.show` and before the new
            // page's element is removed.
            const [kept, made] = [old, fresh].map(({ tree }) => stage.draw(tree!.realNode));
            fresh.tree!.realNode!.remove();
            flushPaint();
            expect(kept).toBe(made);
            // Each person places a badge, a sign and a dot, so 2 people give 6 children. The
            // widget inside a sign belongs to the sign and isn't counted.
            expect(old.children.length).toBe(3 * props.people.length);
        }),
        { numRuns: 1000 },
    );
});
