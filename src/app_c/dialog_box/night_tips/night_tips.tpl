<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div w-class="panel" class="column pop">
        <img src="{{it.btnText ? 'task' : 'moon'}}" w-class="picture" />
        <span class="text" w-class="words">{{it.text}}</span>
        <app_c-btn-btnbg w-class="button" btnname="{{it2.adLoadOK ? 'zybth_dismissal_yellow' : 'office_upgrade_grey'}}" txt="{{it.btnText || '跳过夜晚'}}" iconname="ad_icon_video" fontSize="{{42}}" fontColor="{{it2.adLoadOK ? '#6e210c' : '#ffffff'}}" readonly="{{!it2.adLoadOK}}" ev-click="skipNight"></app_c-btn-btnbg>
    </div>
</div>
