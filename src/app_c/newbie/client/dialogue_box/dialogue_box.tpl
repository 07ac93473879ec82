<div w-class="{{it.isHigh ? 'box high' : 'box'}}">
    {{if it.isModel}}
    <div w-class="model"><img src="{{it2.figure}}" w-class="person" /></div>
    {{end}}
    <div w-class="panel">
        <div w-class="paper">
            <div w-class="rule first"></div>
            <div w-class="rule second"></div>
            <div w-class="rule third"></div>
            <app_a-widget-runs-runs w-class="words" runs="{{it2.runs}}" size="{{46}}" line="{{76}}"></app_a-widget-runs-runs>
        </div>
        <div w-class="name"><span w-class="label" class="on_blue">秘书小乐</span></div>
        <img src="tb_yindao" w-class="hint" />
    </div>
</div>
