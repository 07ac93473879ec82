{{let card = it.currcard}}
<div class="column" w-class="item">
    <div w-class="card">
        <img src="{{'card_biankuang' + card.bgimg}}" class="card_frame" w-class="{{card.level ? '' : 'unknown'}}" />
        <img src="{{card.imgname}}" class="card_face" w-class="{{card.level ? '' : 'unknown'}}" />
    </div>
    <div w-class="bar" class="center">
        <div w-class="fill" style="width: {{it2.barWidth}}px"></div>
        <span class="number" w-class="count">{{card.currnum}}/{{card.maxnum}}</span>
    </div>
    {{if card.level}}
    <div w-class="level" class="center"><span class="on_red" w-class="digit">{{card.level}}</span></div>
    {{else}}
    <img src="chubei_icon_lock" w-class="lock" />
    {{end}}
</div>
