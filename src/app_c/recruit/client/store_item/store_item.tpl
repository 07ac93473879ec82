<div w-class="groups">
    <div w-class="tabs">
        {{for i, group of it.info}}
        <div w-did="{{i}}" w-class="tab" class="column" on-tap="switchNpcType({{i}})" w-plugin='{"mod":"zu_common/ui/press"}'>
            <span class="title" w-class="{{i === it.select ? 'label chosen' : 'label'}}">{{group.type}}</span>
            <div w-class="{{i === it.select ? 'bar' : 'bar faint'}}" style="background-color: {{i === it.select ? '#567be1' : '#686893'}}"></div>
        </div>
        {{end}}
    </div>
    <div scroll_path="y" w-class="list">
        <div w-class="lines">
            {{for i, line of it2.lines}}
            <div w-did="{{it.select + '-' + i}}" w-class="line">
                {{for place of line}}
                {{let one = place.person}}
                <div w-did="{{place.index}}" w-class="place" on-tap="tapPlace({{place.index}})">
                    {{if one}}
                    <app_c-npc_card-npc_item-npc_item w-class="card" starlevel="{{one.starLevel}}" image="{{one.image}}" name="{{one.name}}" type="{{one.type}}" subject="{{one.subject}}" isMaster="{{one.isMaster}}" classIdx="{{one.classIdx}}" level="{{one.level}}"></app_c-npc_card-npc_item-npc_item>
                    {{else}}
                    <div w-class="{{place.isFree ? 'empty' : 'empty locked'}}" class="center"><img src="{{place.isFree ? 'chubei_icon_jiahao' : 'chubei_icon_lock'}}" w-class="mark" /></div>
                    {{end}}
                    {{if place.isPointed}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow" style="transform: rotate(180deg)"></app_c-red_dot-arrowTips-arrowTips>{{end}}
                </div>
                {{end}}
            </div>
            {{end}}
        </div>
    </div>
    {{if it.select > 0}}<img src="tb_arrowl" w-class="turn left" on-tap="switchNpcType({{it.select - 1}})" />{{end}}
    {{if it.select < 2}}<img src="tb_arrowr" w-class="turn right" on-tap="switchNpcType({{it.select + 1}})" />{{end}}
</div>
