<div w-class="gold">
    <div w-class="plate"></div>
    <img src="tb_money" id="icon" w-class="icon" />
    <span w-class="{{it.data > 999999 ? 'number long' : 'number'}}">{{it.data}}</span>
</div>
