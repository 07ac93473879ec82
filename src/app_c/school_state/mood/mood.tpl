<div w-class="mood">
    <span w-class="label">情绪</span>
    <div w-class="groove"></div>
    <div w-class="fill" style="width: {{Math.round(1.52 * it.mood) + 8}}px; background-color: {{it.color}}"></div>
    <div w-class="marker" style="left: {{Math.round(1.48 * it.mood) + 92}}px">
        <img src="{{it.icon}}" id="icon" w-class="face" />
    </div>
</div>
