<div w-class="band" anim="fallAnim-end-animEnd">
    <img src="mod_student02_bg" w-class="student" />
    <div w-class="lines">
        <div w-class="line">
            <span w-class="word">第</span><span w-class="number">{{it.ter}}</span><span w-class="word">学期</span>
        </div>
        <div w-class="line">
            <span w-class="word">第</span><span w-class="number">{{it.day}}</span><span w-class="word">天</span>
        </div>
    </div>
</div>
