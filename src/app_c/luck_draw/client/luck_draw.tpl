<div class="cover center">
    <app_c-close-close isGradients="{{true}}" ev-closePage="closePage"></app_c-close-close>
    <div id="panel" w-class="panel" class="column">
        <img src="ad_shine" class="turn" w-class="light" on-tap="closePage" />
        <img src="room_par01" w-class="pool" />
        {{for card of [['left', '_zi', 1050], ['right', '_hong', 1060], ['middle', '_cheng', 1010]]}}
        <div w-class="{{'card ' + card[0]}}">
            <img src="{{'card_biankuang' + card[1]}}" class="card_frame" />
            <img src="{{'card_' + card[2]}}" class="card_face" />
        </div>
        {{end}}
        <img src="gift" w-class="gift" />
        <div w-class="board" class="column">
            <div w-class="ribbon" class="center"><span class="on_blue">许愿池</span></div>
            <span class="text" w-class="call">丢一个愿望，听，扑通！</span>
            <app_c-btn-btnbg w-class="wish" btnname="{{it2.needsVideo && !it.adLoadOK ? 'office_upgrade_grey' : 'zybth_dismissal_yellow'}}" iconname="{{it2.needsVideo ? 'video' : ''}}" txt="{{it.txt}}" annotation="{{true}}" des="{{it.des}}" fontSize="{{54}}" ev-click="click"></app_c-btn-btnbg>
            <span class="text" w-class="rest">{{it.timer || ' '}}</span>
        </div>
        <img src="close" w-class="close" on-tap="closePage" />
    </div>
</div>
