<div class="cover center">
    <div id="content" w-class="plate" class="row center">
        <img src="moon" w-class="moon" />
        <span w-class="label">夜晚倒计时：</span>
        <span w-class="time">{{it.time}}</span>
    </div>
</div>
