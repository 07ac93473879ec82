<div w-class="note">
    <div w-class="{{it.profit >= 0 ? 'sheet gain' : 'sheet loss'}}" anim="destroyAnim-end-animEnd">
        <img src="tb_money" w-class="coin" />
        <span w-class="amount" style="color: {{it.profit >= 0 ? '#257a2c' : '#ffffff'}}">{{(it.profit >= 0 ? '+' : '') + it.profit}}</span>
        <span w-class="des" style="color: {{it.profit >= 0 ? '#234e2f' : '#ffffff'}}">{{it.des}}</span>
    </div>
</div>
