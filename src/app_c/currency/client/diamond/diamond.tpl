<div w-class="diamond">
    <div w-class="plate"></div>
    <img src="tb_dimand" id="icon" w-class="icon" />
    <span w-class="number">{{it2.text}}</span>
</div>
