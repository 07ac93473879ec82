<div w-class="knowledge">
    <img src="tb_book" id="icon" w-class="icon" />
    <span w-class="number">{{it.data}}</span>
</div>
