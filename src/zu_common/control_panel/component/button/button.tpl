<div w-class="buttons">
    {{for i, button of it2.buttons}}
    <div w-did="{{i}}" w-class="cell">
        <div w-class="{{button.isOn ? 'button pressed' : 'button'}}" on-tap="{{it.func ? 'click' : 'click2(' + i + ')'}}"><span w-class="label">{{button.label}}</span></div>
    </div>
    {{end}}
</div>
