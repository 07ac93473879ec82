<div w-class="edge">
    <div id="btn" class="button_yellow" w-class="button" on-tap="click">
        <img src="confetti" w-class="icon" />
        <span class="on_yellow" w-class="text">一个按钮</span>
    </div>
</div>
