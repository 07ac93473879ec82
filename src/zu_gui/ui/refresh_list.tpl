<div
    style="position: absolute; width: 100%; height: 100%; overflow: hidden"
    scroll_type="none"
    layout="scroll"
    scroll_path="{{it2.isVertical ? 'y' : 'x'}}"
    on-move="scroll(e)"
    on-down="down(e)"
>
    <div
        style="
            position: absolute;
            width: {{it2.isVertical ? '100%' : 'auto'}};
            height: {{it2.isVertical ? 'auto' : '100%'}};
            flex-wrap: {{it2.isVertical ? 'wrap' : 'nowrap'}};
        "
    >
        {{for item of it2.items}}
        <widget w-did="{{item.i}}" w-tag="{{item.v?.widget || it.widget}}">{ "i": {{item.i}}, "v": {{item.v}} }</widget>
        {{end}}
    </div>
</div>
