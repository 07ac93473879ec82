<div class="cover">
    <div class="backdrop"></div>
    <img src="light" w-class="light" />
    <img src="scraps" w-class="scraps" />

    <div w-class="toast" class="row">
        <img src="check" w-class="toast_icon" />
        <span class="title" w-class="toast_text">招募成功</span>
    </div>

    <img src="coins" w-class="heap" />
    <div w-class="reward" class="column">
        <div w-class="amount" class="row center">
            <img src="coin" w-class="coin" />
            <span class="title" w-class="count">{{it.money}}</span>
        </div>
        <div class="button_yellow" w-class="double" on-tap="ok">
            <img src="video" w-class="video" />
            <span class="on_yellow" w-class="double_text">双倍领取</span>
            <span class="on_yellow" w-class="times">×2</span>
        </div>
        <div class="button_green" w-class="claim" on-tap="ok"><span class="on_green">领取</span></div>
    </div>
    <div w-class="reward_title" class="center"><span class="on_red" w-class="big">获得奖励</span></div>

    <div w-class="dismiss" class="column">
        <div class="row">
            <span w-class="line">确定要解雇</span>
            <span w-class="line name">{{it.name}}</span>
            <span w-class="line">吗？</span>
        </div>
        <span w-class="line">解雇后，一年级一班将没有数学课。</span>
        <div w-class="buttons">
            <div class="button_blue" w-class="half" on-tap="cancel"><span class="on_blue">取消</span></div>
            <div class="button_red" w-class="half" on-tap="ok"><span class="on_red">解雇</span></div>
        </div>
    </div>
    <div w-class="dismiss_title" class="center"><span class="on_blue">解雇员工</span></div>

    <span class="title" w-class="hint">点击任意空白位置关闭</span>
</div>
