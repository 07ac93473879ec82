<div class="cover center">
    <app_c-close-close></app_c-close-close>
    <div w-class="panel" class="column pop">
        <img src="ad_shine" w-class="shine" class="turn" />
        <img src="kaoshi_jiangli_dianzan" w-class="thumb" />
        <div w-class="sheet"></div>
        <div w-class="ribbon" class="center"><span class="on_red" w-class="title">考试奖励</span></div>
        <div w-class="points" class="row center">
            <span class="text" w-class="points_name">奖励积分</span>
            <span w-class="points_value">{{'+' + it.money.toFixed(2)}}</span>
        </div>
        <div w-class="reward" class="row center">
            <img src="tb_money" w-class="coin" />
            <span w-class="amount">{{it2.paid}}</span>
        </div>
        <app_c-btn-btnbg w-class="button" btnname="zybth_dismissal_yellow" txt="领取" fontSize="{{42}}" fontColor="#6e210c" ev-click="click"></app_c-btn-btnbg>
    </div>
</div>
