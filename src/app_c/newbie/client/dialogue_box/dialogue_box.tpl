{{let isLarge = it.layout === 'large'}}
{{let place = isLarge ? 'model near' : it.layout === 'left' ? 'model left' : 'model'}}
<div w-class="{{it.layout === 'high' ? 'box high' : 'box'}}">
    {{if it.isModel}}
    <div w-class="{{place}}"><img src="{{it2.figure}}" w-class="{{isLarge ? 'person large' : 'person'}}" /></div>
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
