<div class="cover" w-class="page">
    <img src="light" class="turn" w-class="light" />
    <div w-class="table">
        <div w-class="head">
            <img src="mod_manager02" w-class="manager" />
            <img src="ad_icon_shouyintai" w-class="counter" />
            <img src="wangbayouxi_title" w-class="title" />
            <div w-class="search" class="row center">
                {{for i of [0, 1, 2]}}
                <div w-did="{{i}}" w-class="{{i < 3 - it.stuNum ? 'student found' : 'student'}}" class="center"><img src="{{i < 3 - it.stuNum ? 'tb_check' : 'tb_wenhao'}}" w-class="mark" /></div>
                {{end}}
                <span class="number" w-class="line">还有{{it.stuNum}}个学生正在上网！</span>
            </div>
            <img src="question" w-class="help" on-tap="openRule" />
            <app_c-close-close widget="psd-imgmap" content="zybth_unselected" w-class="close" on-tap="close"></app_c-close-close>
        </div>
        <div w-class="strip" class="center"><span class="text" w-class="des">{{it.des}}</span>{{if it.rounds === 0}}<span class="text" w-class="hint">点老师旁边的牌，翻开看看！</span>{{end}}</div>
        {{for r, row of it.cardList}}
        <div w-did="{{r}}" w-class="row" style="z-index: {{r === it.currIdx[0] ? 50 : 30}}">
            {{for c, card of row}}
            {{let isTea = r === it.currIdx[0] && c === it.currIdx[1]}}
            <div w-did="{{c}}" w-class="cell" style="z-index: {{isTea ? 80 : 30}}">
                <div id="{{'card_' + r + '_' + c}}" w-class="place" on-tap="openCard([{{r}}, {{c}}])">
                    <item-card_item$>{ "info": {{isTea ? it2.teacherCard : card}}, "idx": {{[r, c]}}, "isTea": {{isTea}}, "isFar": {{!card && !it2.reaches([r, c])}} }</item-card_item$>
                </div>
                {{if r === it.openIdx[0] && c === it.openIdx[1]}}
                <div id="{{'mesh_' + r + '_' + c}}" w-class="mesh"><item-card_item$></item-card_item$></div>
                {{end}}
                {{if isTea}}
                {{for change of it.changes}}
                <div w-did="{{change.icon + it.rounds + it.movenNum}}" w-class="change" class="row center"><img src="{{change.icon}}" w-class="change_icon" /><span class="number" w-class="{{change.amount > 0 ? 'amount gain' : 'amount loss'}}">{{(change.amount > 0 ? '+' : '') + change.amount}}</span></div>
                {{end}}
                {{end}}
            </div>
            {{end}}
        </div>
        {{end}}
        <div w-class="foot" class="row center">
            <div w-class="count" class="row center"><span class="number" w-class="label">当前回合数：</span><span class="number" w-class="value">{{it.rounds}}</span></div>
            <div w-class="count" class="row center"><span class="number" w-class="label">剩余移动次数：</span><span class="number" w-class="value">{{it.movenNum}}</span></div>
        </div>
    </div>
</div>
