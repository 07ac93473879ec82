<div class="cover column center">
    <app_c-close-close on-tap="closePage"></app_c-close-close>
    <div class="pop" w-class="window" on-down="openMove(e)" on-move="move(e)" on-up="remove">
        <div w-class="strip" style="transform: translateX({{it.contentX}}%)">
            <div w-class="page">
                <img src="bg_miji1" w-class="picture" />
                <div w-class="ribbon"><span class="on_blue">学期流程</span></div>
            </div>
            <div w-class="page">
                <img src="bg_miji2" w-class="picture" />
                <div w-class="ribbon"><span class="on_blue">挣钱秘籍</span></div>
            </div>
        </div>
    </div>
    <div w-class="dots">
        <div w-class="dot" style="background-color: {{it.pointNum === 1 ? '#6199f7' : '#ffffff'}}"></div>
        <div w-class="dot" style="background-color: {{it.pointNum === 2 ? '#6199f7' : '#ffffff'}}"></div>
    </div>
    {{if it.pointNum === 2}}<img src="tb_arrowl" w-class="arrow left" on-tap="arrowEvent(1)" />{{end}}
    {{if it.pointNum === 1}}<img src="tb_arrowr" w-class="arrow right" on-tap="arrowEvent(2)" />{{end}}
</div>
