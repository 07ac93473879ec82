<div class="cover center">
    <app_c-close-close ev-closePage="closePage"></app_c-close-close>
    <div w-class="panel" class="contest_panel pop">
        <div class="ribbon"><span class="on_blue">{{it.title}}</span></div>
        <div scroll_path="y" w-class="box"><div w-class="words">
            {{for i, part of it.content}}<span w-did="{{i}}" w-class="{{i === 1 ? 'part many' : 'part'}}">{{part}}</span>{{end}}
        </div></div>
        <div w-class="buttons">
            <app_c-btn-btnbg w-class="button" btnname="zybth_dismissa_red" iconname="{{it.isAd ? 'tb_play' : ''}}" txt="{{it.btnText[0]}}" fontSize="{{42}}"></app_c-btn-btnbg>
            <app_c-btn-btnbg w-class="button" btnname="zybth_upgrade" txt="{{it.btnText[1]}}" fontSize="{{42}}" ev-click="closePage"></app_c-btn-btnbg>
        </div>
    </div>
</div>
