{{let card = it.info}}
<div w-class="card">
    <img src="card_bg_wenhao" w-class="side" />
    {{if card}}
    <img src="card_bg_huang" w-class="side" />
    <img src="card_bg_wangba" w-class="side" />
    <img src="{{card.image}}" w-class="{{it2.isPerson ? 'person' : 'thing'}}" />
    <img src="card_mask_1" w-class="plate" />
    <div w-class="plate_text" class="center"><span class="title" w-class="name">{{card.name}}</span></div>
    {{if it2.isPerson && card.aggressivity}}
    <div w-class="badge attack" class="center"><img src="{{card.equip}}" w-class="sign" /><span w-class="value attack_value">{{card.aggressivity}}</span></div>
    {{end}}
    {{if it2.isPerson && card.blood}}
    <div w-class="badge blood" class="center"><img src="wangbayouxi_icon_taoxin" w-class="sign" /><span w-class="value blood_value">{{card.blood}}</span></div>
    {{end}}
    {{end}}
    {{if it.isTea}}<img src="wangbayouxi_icon_jiantou" w-class="arrow" />{{end}}
</div>
