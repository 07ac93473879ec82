<div class="cover" w-class="page">
    <img src="light" class="turn" w-class="light" />
    <div w-class="table">
        <div w-class="head">
            <img src="mod_manager02" w-class="manager" />
            <img src="ad_icon_shouyintai" w-class="counter" />
            <img src="wangbayouxi_title" w-class="title" />
            <div w-class="search" class="center"><span class="number" w-class="line">还有{{it.stuNum}}个学生正在上网！</span></div>
            <app_c-close-close widget="psd-imgmap" content="zybth_unselected" w-class="close" on-tap="close"></app_c-close-close>
        </div>
        <div w-class="strip" class="center"><span class="text" w-class="des">{{it.des}}</span></div>
        {{for r, row of it.cardList}}
        <div w-did="{{r}}" w-class="row" style="z-index: {{r === it.currIdx[0] ? 50 : 30}}">
            {{for c, card of row}}
            {{let isTea = r === it.currIdx[0] && c === it.currIdx[1]}}
            <div w-did="{{c}}" w-class="cell" style="z-index: {{isTea ? 80 : 30}}">
                <div id="{{'card_' + r + '_' + c}}" w-class="place" on-tap="openCard([{{r}}, {{c}}])">
                    <item-card_item$>{ "info": {{card}}, "idx": {{[r, c]}}, "isTea": {{isTea}} }</item-card_item$>
                </div>
                {{if r === it.openIdx[0] && c === it.openIdx[1]}}
                <div id="{{'mesh_' + r + '_' + c}}" w-class="mesh"><item-card_item$></item-card_item$></div>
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
