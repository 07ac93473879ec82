<div class="cover center">
    <div class="backdrop"></div>
    <img src="light" class="turn" w-class="light" />
    <img src="scraps" w-class="scraps" />
    <div class="cafe_panel pop">
        <div class="cafe_ribbon"><span class="on_blue">满载而归</span></div>
        <div class="row center">
            <span class="title" w-class="title">恭喜，抓到</span><span class="title" w-class="title count">{{it.stuNum}}</span><span class="title" w-class="title">个学生</span>
        </div>
        <div class="row center" w-class="students">
            {{for i, head of ['mod_student11_head1', 'mod_student02_head', 'mod_student07_head'].slice(0, it.stuNum)}}
            <div w-did="{{i}}" w-class="frame" class="center" style="animation: arrive 350ms linear {{200 + 220 * i}}ms 1 normal both"><img src="{{head}}" w-class="head" /></div>
            {{end}}
        </div>
        <span class="text" w-class="note">{{it.hasSeats ? '他们正往学校走，快去校门口迎接吧！' : '学校快坐满了，多添几张课桌才留得住他们！'}}</span>
        <div w-class="teacher">
            <img src="{{it.image}}" w-class="portrait" />
            <div w-class="learnt">
                <span class="title" w-class="name">{{it.name}}老师  {{it.level}}级</span>
                <div w-class="groove"><div w-class="fill" style="width: {{it.progress}}px"></div></div>
                <span class="text" w-class="exp">{{it.hasRisen ? '升级啦！' : '经验'}}+{{10 * it.stuNum}}</span>
            </div>
        </div>
        <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="确认" fontSize="{{42}}" ev-click="close"></app_c-btn-btnbg>
    </div>
</div>
