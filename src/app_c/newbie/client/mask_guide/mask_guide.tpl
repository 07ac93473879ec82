<div w-class="{{it.isGuide ? 'mask arriving' : 'mask'}}">
    {{if it.showTips === 4}}
    <div id="flyesAd" w-class="flyers" on-down="down('flyesAd')" on-up="up('flyesAd')" on-tap="watchFlyersAD">
        <app_c-ad-flyers-flyers flyAd="{{it.flyAd}}" showTips="{{true}}"></app_c-ad-flyers-flyers>
    </div>
    {{end}}
</div>
