{{let isGain = it.income >= 0}}
{{let isOffered = it.adLoadOK && it.adShowOK}}
{{let revenue = Math.max(0, it.income + it.salary)}}
<div class="cover">
    <app_c-close-close></app_c-close-close>
    <div class="safe" style="left: {{it.left}}px; top: {{it.top}}px; width: {{it.width}}px; height: {{it.height}}px">
        <app_c-currency-client-gold-gold w-class="gold"></app_c-currency-client-gold-gold>
        <app_c-currency-client-income-income w-class="income"></app_c-currency-client-income-income>
        <div id="content" w-class="panel" class="column pop">
            <img src="ad_shine" w-class="shine" class="turn" />
            <img src="{{isGain ? 'ad_money' : 'abacus'}}" w-class="{{isGain ? 'heap' : 'abacus'}}" />
            <div w-class="sheet"></div>
            <div w-class="ribbon" class="center"><span class="on_blue" w-class="title">收支平衡</span></div>
            <div w-class="account">
                <div w-class="line">
                    <span w-class="name">收益</span>
                    <img src="tongji_icon_plus_lv" w-class="sign" />
                    <span w-class="amount gain">{{revenue}}</span>
                </div>
                <div w-class="line">
                    <span w-class="name">支出</span>
                    <img src="tongji_icon_jianhao_hong" w-class="sign" />
                    <span w-class="amount loss">{{it.salary}}</span>
                </div>
                <div w-class="line balance">
                    <span w-class="name strong">结存</span>
                    <img src="tb_money" w-class="coin" />
                    <img src="{{isGain ? 'tongji_icon_plus_lv' : 'tongji_icon_jianhao_hong'}}" w-class="sign" />
                    <span w-class="{{isGain ? 'amount total gain' : 'amount total loss'}}">{{Math.abs(it.income)}}</span>
                </div>
            </div>
            <app_a-widget-runs-runs w-class="comment" runs="{{it2.comment}}" size="36" line="54"></app_a-widget-runs-runs>
            <div w-class="graduates">
                <img src="tb_check" w-class="check" />
                <span w-class="name grow">已毕业的学生人数</span>
                <span w-class="amount">{{it.stuNum}}</span>
            </div>
            {{if it.salary > 0}}
            <app_c-btn-btnbg w-class="refund" btnname="{{isOffered ? 'zybth_dismissal_yellow' : 'office_upgrade_grey'}}" txt="忽略支出" iconname="tb_play" fontSize="{{58}}" fontColor="{{isOffered ? '#6e210c' : '#ffffff'}}" readonly="{{!isOffered}}" ev-click="double"></app_c-btn-btnbg>
            {{end}}
            <app_c-btn-btnbg w-class="on" btnname="zybth_upgrade" txt="继续" fontSize="{{58}}" fontColor="#ffffff" ev-click="closePage"></app_c-btn-btnbg>
        </div>
    </div>
</div>
