<div class="cover center" on-tap="luckDrawAnime">
    <div class="backdrop"></div>
    <img src="light" class="turn" w-class="light" />
    {{for label of it2.labels}}
    <div w-did="{{label.left}}" w-class="label" class="column pop" style="left: {{label.left}}px">
        <span class="title" w-class="name">{{label.name}}</span>
        <span class="title" w-class="count">+{{label.num}}</span>
    </div>
    {{end}}
    <span class="title" w-class="rest">{{it.num > 0 ? '本次奖励剩余' + it.num + '个' : '点击屏幕任意位置退出'}}</span>
</div>
