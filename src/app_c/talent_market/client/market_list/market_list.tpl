<div class="cover">
    <app_c-close-close isGradients="{{true}}"></app_c-close-close>
    <div class="safe" style="left: {{it.left}}px; top: {{it.top}}px; width: {{it.width}}px; height: {{it.height}}px">
        <div class="stage">
            <div w-class="title" class="center"><span class="on_blue">招募{{it.title}}</span></div>
            <div w-class="cards" class="slide">
                {{for i, one of it.npcList}}
                <app_c-talent_market-client-market_info-market_info w-did="{{one.id}}" w-class="card" info="{{one}}" npcType="{{it.npcType}}" newbieChoose="{{i}}" count="{{it.npcList.length}}" ev-clickClose="close"></app_c-talent_market-client-market_info-market_info>
                {{end}}
                {{if !it.npcList.length}}
                <div w-class="nobody" class="column center">
                    <img src="teacher" w-class="face" />
                    <span class="text" w-class="words">大家都找到工作啦，等等就有新人来</span>
                </div>
                {{end}}
            </div>
            <img src="alarm" w-class="alarm" />
            <span class="title" w-class="time">{{it.timer}}后自动刷新</span>
            <app_c-btn-btnbg id="btn" w-class="renew" btnname="{{it.adLockOK ? 'zybth_dismissal_yellow' : 'office_upgrade_grey'}}" iconname="ad_icon_video" txt="  立即刷新" fontSize="{{42}}" fontColor="{{it.adLockOK ? '#6e210c' : '#ffffff'}}" readonly="{{!it.adLockOK}}" ev-click="refreshTime"></app_c-btn-btnbg>
            <app_c-close-close widget="psd-imgmap" content="zybth_unselected" w-class="close" ev-closePage="close"></app_c-close-close>
        </div>
    </div>
</div>
