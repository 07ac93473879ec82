{{let face = it2.face}}
<div w-class="place">
    <app_c-btn-btnbg w-class="button" btnname="{{face.btnname}}" txt="{{face.txt}}" needMoney="{{face.needMoney}}" readonly="{{face.readonly}}" row="{{true}}" fontSize="{{54}}" showTips="{{face.showTips}}" rotate="{{75}}" leftTips="{{10}}" topTips="{{60}}" ev-click="unlock"></app_c-btn-btnbg>
</div>
