<div class="cover center">
    <div class="backdrop"></div>
    <div class="cafe_panel pop">
        <div class="cafe_ribbon"><span class="on_blue">提示</span></div>
        <img src="wangbayouxi_icon_taoxin" w-class="icon" class="beat" />
        <span class="text" w-class="line">老师被击败了，观看视频可恢复血量</span>
        <div class="row center" w-class="buttons">
            <app_c-btn-btnbg w-class="button" btnname="db_close_blue" txt="不看" fontSize="{{42}}" ev-click="giveUp"></app_c-btn-btnbg>
            <app_c-btn-btnbg w-class="button" btnname="{{it2.isReady ? 'zybth_dismissa_red' : 'office_upgrade_grey'}}" iconname="tb_play" txt="恢复血量" fontSize="{{42}}" ev-click="watch"></app_c-btn-btnbg>
        </div>
    </div>
</div>
