<div class="cover center">
    <div class="backdrop"></div>
    <img src="light" class="turn" w-class="light" />
    <div class="cafe_panel pop">
        <div class="row center">
            <span class="title" w-class="title">恭喜，抓到</span><span class="title" w-class="title count">{{it.stuNum}}</span><span class="title" w-class="title">个学生</span>
        </div>
        <div w-class="teacher">
            <div w-class="frame" class="center"><img src="mod_student11_head1" w-class="head" /></div>
            <div w-class="learnt">
                <span class="title" w-class="name">大家好，我是王老师！</span>
                <div w-class="groove"><div w-class="fill" style="width: {{Math.min(1, it.npcExp / 100) * 534}}px"></div></div>
            </div>
        </div>
        <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="确认" fontSize="{{42}}" ev-click="close"></app_c-btn-btnbg>
    </div>
</div>
