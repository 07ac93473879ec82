<div w-class="income">
    <div w-class="plate"></div>
    <img src="zytb_trend" id="icon" w-class="icon" />
    <span w-class="{{it.keep < 0 ? 'number loss' : 'number'}}">{{it.data}}</span>
</div>
