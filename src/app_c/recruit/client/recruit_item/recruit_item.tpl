<div scroll_path="y" w-class="list">
    <div w-class="lines">
        {{for post of it2.posts}}
        <div w-did="{{post.type}}" w-class="post">
            <div w-class="frame"><img src="{{post.look ? post.look.image : 'teacher'}}" w-class="photo" /></div>
            {{if post.look}}
            <div w-class="{{'badge ' + post.look.badge}}" class="center"><span class="{{post.look.label}}" w-class="name">职责:{{post.name}}</span></div>
            {{end}}
            <div w-class="about">
                <span class="text">职责:{{post.duties[0]}}</span>
                <span class="text" w-class="second">{{post.duties[1]}}</span>
                <span class="text" w-class="joke">{{post.des}}</span>
            </div>
            <div w-class="count" class="center"><span class="text">拥有:</span><span class="number">{{post.num}}人</span></div>
            <div w-class="go">
                <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="招聘" fontSize="{{50}}" ev-click="toMarket({{post.type}})"></app_c-btn-btnbg>
                {{if post.tips}}<app_c-red_dot-client-red_dot></app_c-red_dot-client-red_dot>{{end}}
                {{if post.isPointed}}<app_c-red_dot-arrowTips-arrowTips w-class="arrow" style="transform: rotate(75deg)"></app_c-red_dot-arrowTips-arrowTips>{{end}}
            </div>
        </div>
        {{end}}
    </div>
</div>
