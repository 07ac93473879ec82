<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div class="page slide">
        <div class="ribbon"><span class="on_blue">{{it.btn === 1 ? '招募职位' : '已聘用人才'}}</span></div>
        <div w-class="sums" class="row">
            <div w-class="sum" class="row"><img src="teacher" w-class="icon" /><span class="number" w-class="value">{{it.currNum}}/{{it.totalNum}}</span></div>
            <div w-class="sum" class="row"><img src="tb_money" w-class="icon" /><span class="number" w-class="value">{{it.spend}}/H</span></div>
        </div>
        {{for i, name of ['招募', '储备']}}
        {{let isOn = it.btn === i + 1}}
        <div w-did="{{i}}" w-class="{{isOn ? 'tab chosen' : 'tab'}}" class="center" style="left: {{i ? 506 : 42}}px" on-tap="switchBtn({{i + 1}})"><span class="{{isOn ? 'on_blue' : 'title'}}" w-class="label">{{name}}</span></div>
        {{end}}
        <div w-class="page">
            {{if it.btn === 1}}
            <app_c-recruit-client-recruit_item-recruit_item w-class="list" info="{{it.npcTypeList}}" npcType="{{it.npcType}}" dirty="{{it.dirty}}"></app_c-recruit-client-recruit_item-recruit_item>
            {{else}}
            <app_c-recruit-client-store_item-store_item w-class="list" info="{{it.hasNpcList}}" isNewbie="{{it.isNewbie}}" dirty="{{it.dirty}}" ev-appoint="appoint" ev-switch="switchPage"></app_c-recruit-client-store_item-store_item>
            {{end}}
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
