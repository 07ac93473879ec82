<div class="cover below">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div class="page slide">
        <div class="ribbon"><span class="on_blue">升星</span></div>
        <div w-class="top">
            <img src="shengxing_renwubg_guang" w-class="light" class="turn" />
            <div w-class="person" class="column">
                <img src="mod_cashier_shadow" w-class="shadow" />
                <img src="mod_student11" />
            </div>
            <div w-class="about">
                <span class="title" w-class="name">{{it2.teacher}}</span>
                <div class="row">{{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= 3 ? 'chubei_icon_star' : 'chubei_icon_star2'}}" w-class="star" />{{end}}</div>
                <span class="text" w-class="rule">·升星可解锁第2格技能槽</span>
                <span class="text" w-class="rule">·需消耗5个相同老师</span>
                <span class="text" w-class="rule">·消耗60金钱</span>
                <div w-class="warning" class="center"><span class="on_red" w-class="warning_text">钱不够了，还差120</span></div>
            </div>
        </div>
        <div w-class="buttons">
            <app_c-btn-btnbg w-class="button" btnname="zybth_dismissa_red" txt="取消" fontSize="{{50}}"></app_c-btn-btnbg>
            <app_c-btn-btnbg w-class="button" btnname="zybth_dismissal_yellow" txt="升星" fontSize="{{50}}" fontColor="#6e210c" iconname="tb_money"></app_c-btn-btnbg>
        </div>
        <div w-class="same">
            <div w-class="heading" class="center"><span class="on_blue" w-class="heading_text">相同老师</span></div>
            <div scroll_path="y" w-class="list"><div w-class="cards">
                {{for i of it2.places}}
                <div w-did="{{i}}" w-class="cell">
                    <app_c-npc_card-npc_item-npc_item w-class="card" starlevel="{{3}}" level="{{28}}" image="mod_student11_head" name="{{it2.teacher}}" type="{{3}}" subject="Chinese" isMaster="{{false}}"></app_c-npc_card-npc_item-npc_item>
                </div>
                {{end}}
            </div></div>
        </div>
        <img src="close" class="corner" on-tap="closePage" />
    </div>
</div>
