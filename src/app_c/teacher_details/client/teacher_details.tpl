{{let one = it.currNpc}}
<div class="cover below">
    <app_c-close-close></app_c-close-close>
    <div class="page slide">
        <div class="ribbon"><span class="on_blue">老师详情</span></div>
        {{if one}}
        <div w-class="top">
            <img src="radial_gradient" w-class="light" />
            <div w-class="portrait">
                <img src="mod_cashier_shadow" w-class="shadow" />
                <img src="{{one.image}}" w-class="photo" />
            </div>
            <div w-class="who">
                <div class="row"><span class="title" w-class="name">{{one.name}}</span><img src="testpinfen_icon_s" w-class="rating" /></div>
                <span class="text" w-class="line">性格：温柔</span>
                <span class="text" w-class="line">类型：平均型</span>
                {{if one.subject}}<span class="text" w-class="line post">{{one.classIdx}}班{{one.isMaster ? '·班主任' : ''}}{{one.subject === 'Chinese' ? ' 语文' : ' 数学'}}</span>{{end}}
                <div class="row"><img src="tb_money" w-class="coin" /><span class="number" w-class="pay">&nbsp;工资{{one.pay}}/h</span></div>
            </div>
            <img src="mendetail_icon_arrowl" w-class="turn_left" on-tap="turn(-1)" />
            <img src="mendetail_icon_arrowr" w-class="turn_right" on-tap="turn(1)" />
        </div>
        <div w-class="stars">
            {{for star of [1, 2, 3, 4, 5]}}<img src="{{star <= one.starLevel ? 'chubei_icon_star' : 'chubei_icon_star2'}}" w-class="star" />{{end}}
            <app_c-btn-btnbg w-class="promote" btnname="zybth_dismissal_yellow" txt="升星" fontSize="{{46}}" ev-click="promoteStar"></app_c-btn-btnbg>
        </div>
        <div w-class="levels">
            <div w-class="values">
                <span class="title" w-class="heading">当前属性</span>
                <span class="text" w-class="value">知识：{{one.know}}</span>
                <span class="text" w-class="value">管理：{{one.admin}}</span>
            </div>
            <div w-class="next" class="column"><img src="mendetail_icon_arrow_lvse" w-class="arrow" /><span class="number" w-class="level">LV.{{one.level}}</span></div>
            <div w-class="values">
                <span class="title" w-class="heading more">{{one.level + 1}}级属性</span>
                <span class="text" w-class="value more">知识：{{it2.grown(one.know, one.knowAdd)}}</span>
                <span class="text" w-class="value more">管理：{{it2.grown(one.admin, one.adminAdd)}}</span>
            </div>
        </div>
        <div w-class="skills">
            {{for slot of [1, 2, 3]}}
            <div w-did="{{slot}}" w-class="skill" class="center">
                <img src="{{slot === 2 ? 'mendetail_skill_jiahao' : 'library1_book5'}}" w-class="{{slot === 2 ? 'plus' : 'book'}}" />
                {{if slot === 3}}<div w-class="lock" class="center"><span class="on_blue" w-class="lock_text">五星解锁</span></div>{{end}}
            </div>
            {{end}}
        </div>
        <div w-class="effect" class="center"><span class="text" w-class="effect_text">当前技能生效组合效果：知识额外+20</span></div>
        {{else}}
        <div w-class="nobody" class="column center">
            <img src="teacher" w-class="face" />
            <span class="text" w-class="value">还没有老师哦,赶快去招募吧~</span>
        </div>
        {{end}}
        <div w-class="buttons">
            {{if one}}<app_c-btn-btnbg w-class="button" btnname="zybth_dismissa_red" txt="解雇" fontSize="{{50}}" ev-click="dismiss"></app_c-btn-btnbg>{{end}}
            <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="招聘" fontSize="{{50}}" ev-click="recruit"></app_c-btn-btnbg>
        </div>
        <app_c-btn-btnbg class="corner" btnname="zybth_unselected" ev-click="closePage"></app_c-btn-btnbg>
    </div>
</div>
