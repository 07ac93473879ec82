<div class="cover center">
    <app_c-close-close></app_c-close-close>
    <div w-class="panel" class="column pop">
        <img src="ad_shine" w-class="shine" class="turn" />
        <img src="bytj_zhuangshi" w-class="scraps" />
        <img src="ad_icon_star2" w-class="star left" />
        <img src="ad_icon_star1" w-class="star right" />
        <img src="cap" w-class="cap" />
        <div w-class="sheet"></div>
        <div w-class="ribbon" class="center"><span class="on_red" w-class="title">毕业典礼</span></div>
        <div w-class="line"><span w-class="term">{{it.ter + '期'}}</span><span w-class="name">{{'成功毕业' + it.students + '人'}}</span></div>
        <div w-class="marks">
            <span w-class="name">校平均成绩</span>
            <div class="row center">
                <span w-class="name">语文</span><span w-class="mark green">{{it.chinese}}</span>
                <span w-class="name second">数学</span><span w-class="mark red">{{it.math}}</span>
            </div>
        </div>
        <div w-class="line"><span w-class="name">总分</span><span w-class="value">{{Number(it.knowledge.toFixed(2))}}</span><span w-class="name">分</span></div>
        <div w-class="line"><span w-class="name">奖励</span><img src="tb_money" w-class="coin" /><span w-class="value">{{it.money}}</span></div>
        <app_c-btn-btnbg w-class="button" btnname="zybth_dismissal_yellow" txt="领取" fontSize="{{50}}" fontColor="#6e210c" ev-click="closePage"></app_c-btn-btnbg>
    </div>
</div>
