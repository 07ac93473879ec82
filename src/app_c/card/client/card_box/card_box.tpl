<div class="column">
    <div w-class="heading" class="center"><span class="on_blue">普通卡牌</span></div>
    <div scroll_path="y" w-class="list">
        <div w-class="cards">
            {{for i, card of it.cards}}
            <div w-did="{{card.group}}" w-class="place" class="column" on-tap="clickcard({{i}})">
                <app_c-card-client-card_item-card_item currcard="{{card}}"></app_c-card-client-card_item-card_item>
                <span class="number" w-class="name">{{card.name}}</span>
            </div>
            {{end}}
        </div>
    </div>
</div>
