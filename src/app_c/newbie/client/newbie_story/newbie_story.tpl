<div w-class="{{it.isDeep ? 'story deep' : 'story'}}" on-tap="stopShow">
    <div id="content" class="cover center">
        <app_c-newbie-client-dialogue_box-dialogue_box mood="{{it2.mood}}" content="{{it.content}}" isModel="{{it.isModel}}" layout="{{it2.layout}}"></app_c-newbie-client-dialogue_box-dialogue_box>
        {{if it.showProfit}}
        <div w-class="pointer"><img src="tb_yindao" w-class="finger" /></div>
        {{end}}
    </div>
</div>
