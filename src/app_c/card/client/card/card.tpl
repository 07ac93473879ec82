<div class="cover">
    <app_c-close-close></app_c-close-close>
    <div class="safe" style="left: {{it.left}}px; top: {{it.top}}px; width: {{it.width}}px; height: {{it.height}}px">
        <div w-class="panel" class="column pop">
            <div w-class="money" class="row">
                <app_c-currency-client-gold-gold></app_c-currency-client-gold-gold>
                <app_c-currency-client-income-income></app_c-currency-client-income-income>
            </div>
            <app_c-card-client-card_box-card_box cards="{{it.cards}}"></app_c-card-client-card_box-card_box>
            <app_c-btn-btnbg w-class="draw" btnname="zybth_dismissal_yellow" txt="获得卡牌" fontSize="{{50}}" ev-click="luckDraw"></app_c-btn-btnbg>
            <img src="zybth_unselected" w-class="close" on-tap="close" />
        </div>
    </div>
</div>
