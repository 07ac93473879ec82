<div class="cover center" anim="showTextAnim-end-bandShown">
    {{if it.showTitle}}
    <div class="backdrop"></div>
    <img src="getstaff_icon_guang" w-class="light" />
    <img src="scraps" w-class="scraps" />
    <div w-class="title"><span class="on_red" w-class="title_text">学校升级</span></div>
    <img src="{{'level' + it2.previous}}" w-class="old" />
    {{end}}
    {{if it.showBand}}
    <div w-class="band"><div id="levelbg" w-class="plate"><span w-class="{{it.name.length > 7 ? 'name long' : 'name'}}">{{it.name}}</span></div></div>
    {{end}}
    <div w-class="badge"><img src="{{'level' + it.level}}" id="levelIcon" w-class="new" /></div>
    {{if it.showButton}}
    <app_c-btn-btnbg btnname="zybth_upgrade" txt="确定" fontSize="50" w-class="button" on-tap="onClick"></app_c-btn-btnbg>
    {{end}}
</div>
